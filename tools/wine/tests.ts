import { join } from 'node:path'
import { passes, TESTS } from '../checks.ts'
import { WINDOWS_NODE } from './windows-command.ts'

// Run by `enter.sh`: the tests of the service and the host inside Windows, then the stories of an application that runs
// there. With words it takes the tests whose files hold one of them.
const words = process.argv.slice(2)
const inWindows = [join(import.meta.dirname, 'in-windows.ts'), WINDOWS_NODE, ...TESTS]
const filter = ['--passWithNoTests', '--reporter=dot', ...words]

// they read paper with programs of Linux
const onPaper = '--exclude=host/printing/{cups-spooler,pdf}.test.ts'
const inside = await passes('inside Windows', [...inWindows, '--exclude=tools/**', onPaper, ...filter])
const stories = await passes('stories on Windows', [
  ...TESTS,
  '--project=long',
  '--exclude=host/**',
  ...filter,
])
process.exit(inside && stories ? 0 : 1)
