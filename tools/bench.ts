import { measureCatalog } from './bench/catalog.ts'
import { measureSigning } from './bench/einvoice.ts'
import { lineOf } from './bench/figure.ts'
import { measurePages } from './bench/pages.ts'
import { measureEntry } from './bench/script-size.ts'
import { measureService } from './bench/service.ts'
import { measureWindow } from './bench/window.ts'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'

ensureBrowser()
await buildWhenStale()
console.error('Measuring; this takes about two minutes …')
for (const figure of [
  measureEntry(),
  await measureService(),
  ...(await measureCatalog()),
  ...(await measureWindow()),
  ...(await measurePages()),
  ...(await measureSigning()),
])
  console.log(lineOf(figure))
process.exit(0)
