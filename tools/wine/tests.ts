import { join } from 'node:path'
import { passes, TESTS } from '../checks.ts'
import { WINDOWS_NODE } from './windows-command.ts'

// Run by `enter.sh`: the tests of the service on Windows, then the stories of an application that runs there. With
// words it takes the tests whose files hold one of them.
const words = process.argv.slice(2)
const inWindows = [join(import.meta.dirname, 'in-windows.ts'), WINDOWS_NODE]

const service = await passes('service on Windows', [...inWindows, ...TESTS, '--exclude=tools', ...words])
const stories = await passes('stories on Windows', [...TESTS, '--dir=tools', ...words])
process.exit(service && stories ? 0 : 1)
