import { CHECKS, passes, TESTS } from './checks.ts'
import { prepareTests } from './prepare-tests.ts'
import { NoWindows } from './wine/cache.ts'
import { type BesideWindows, setUpWindows } from './wine/set-up-windows.ts'
import { DEPENDS_ON_SYSTEM, testOnWindows } from './wine/test-on-windows.ts'

await prepareTests()
// `npm test roles` runs only the tests whose files hold the word
const words = process.argv.slice(2)
let passed = true
if (words.length === 0) {
  // takes minutes the first time, so it runs beside the other tests
  const windows = setUpWindows().catch((reason: Error) => reason)
  for (const [name, program] of Object.entries(CHECKS)) passed = (await passes(name, program)) && passed
  passed = (await passes('tests', TESTS)) && passed
  passed = (await passesOnWindows(await windows)) && passed
} else {
  passed = await passes('tests', [...TESTS, ...words])
}
process.exit(passed ? 0 : 1)

async function passesOnWindows(windows: BesideWindows | Error): Promise<boolean> {
  if (!(windows instanceof Error)) return await testOnWindows(windows, DEPENDS_ON_SYSTEM)
  const excused = windows instanceof NoWindows
  console.error(
    `\n— Windows: ${excused ? `NOT TRIED, ${windows.message}` : `FAILED, its set-up: ${windows.message}`}`,
  )
  return excused
}
