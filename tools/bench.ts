import { measureEntry } from './bench/entry-size.ts'
import { lineOf } from './bench/figure.ts'
import { measureService } from './bench/service.ts'
import { measureWindow } from './bench/window.ts'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'

ensureBrowser()
await buildWhenStale()
console.error('Measuring; this takes about half a minute …')
for (const figure of [measureEntry(), await measureService(), ...(await measureWindow())])
  console.log(lineOf(figure))
process.exit(0)
