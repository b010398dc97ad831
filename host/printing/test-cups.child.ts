import { startTestCups } from './test-cups.ts'

// a test that hangs while it prints
const { environment } = await startTestCups({})
console.log(environment.CUPS_SERVER)
setInterval(() => undefined, 60_000)
