import { spawnSync } from 'node:child_process'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { CHECKS, passes, TESTS } from './checks.ts'
import { ensureCups } from './cups.ts'
import { installDebianPackage } from './debian-package.ts'
import { ensureWindowsCompiler } from './package/windows-compiler.ts'
import { NoWindows } from './wine/cache.ts'
import { setUpWindows } from './wine/set-up-windows.ts'
import { DEPENDS_ON_SYSTEM, testOnWindows } from './wine/test-on-windows.ts'

ensureBrowser()
ensureCups()
if (spawnSync('openssl', ['version']).error)
  installDebianPackage('openssl', 'the tool that checks our certificates')
if (spawnSync('certutil', ['-H']).error)
  installDebianPackage('libnss3-tools', 'the tool that has the browser trust a server of ours')
ensureWindowsCompiler()
await buildWhenStale()

/** Its set-up takes minutes the first time, so it runs beside the other tests. */
async function startWindows(): Promise<() => Promise<boolean>> {
  try {
    const windows = await setUpWindows()
    return () => testOnWindows(windows, DEPENDS_ON_SYSTEM)
  } catch (error) {
    const excused = error instanceof NoWindows
    return async () => {
      console.error(
        `\n— Windows: ${excused ? `NOT TRIED, ${error.message}` : `FAILED, its set-up: ${error}`}`,
      )
      return excused
    }
  }
}

// `npm test roles` runs only the tests whose files hold the word
const words = process.argv.slice(2)
let passed = true
if (words.length === 0) {
  const windows = startWindows()
  for (const [name, program] of Object.entries(CHECKS)) passed = (await passes(name, program)) && passed
  passed = (await passes('tests', TESTS)) && passed
  passed = (await (await windows)()) && passed
} else {
  passed = await passes('tests', [...TESTS, ...words])
}
process.exit(passed ? 0 : 1)
