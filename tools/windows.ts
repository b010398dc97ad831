import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { ensureCups } from './cups.ts'
import { ensureWindowsCompiler } from './package/windows-compiler.ts'
import { setUpWindows } from './wine/set-up-windows.ts'
import { testOnWindows } from './wine/test-on-windows.ts'

// `npm run windows` runs every test on Windows, `npm run windows receipts` those whose files hold the word
ensureBrowser()
ensureCups()
ensureWindowsCompiler()
await buildWhenStale()
process.exit((await testOnWindows(await setUpWindows(), process.argv.slice(2))) ? 0 : 1)
