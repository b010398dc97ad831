import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { ensureCups } from './cups.ts'
import { ensureWindowsCompiler } from './package/windows-compiler.ts'
import { setUpWindows } from './wine/set-up-windows.ts'

// `npm run windows` runs every test on Windows, `npm run windows receipts` those whose files hold the word
ensureBrowser()
ensureCups()
ensureWindowsCompiler()
await buildWhenStale()
const besideWindows = await setUpWindows()
const tests = join(import.meta.dirname, 'wine', 'tests.ts')
const [program = '', ...args] = besideWindows(process.execPath, tests, ...process.argv.slice(2))
process.exit(spawnSync(program, args, { stdio: 'inherit' }).status ?? 1)
