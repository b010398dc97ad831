import { FORMAT, passes } from './checks.ts'

// `npm run format` formats all files, `npm run format renderer/sales` those.
if (!(await passes('format', [...FORMAT, ...process.argv.slice(2)]))) process.exitCode = 1
