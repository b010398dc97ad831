import { prepareTests } from './prepare-tests.ts'
import { setUpWindows } from './wine/set-up-windows.ts'
import { testOnWindows } from './wine/test-on-windows.ts'

// `npm run windows` runs every test on Windows, `npm run windows receipts` those whose files hold the word
await prepareTests()
const windows = await setUpWindows().catch((reason: Error) => {
  console.error(`Windows can't be tried here: ${reason.message}`)
  process.exit(1)
})
process.exit((await testOnWindows(windows, process.argv.slice(2))) ? 0 : 1)
