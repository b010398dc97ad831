import { join } from 'node:path'
import { recordDiagnostic, writeDiagnosticsTo } from './diagnostic-log.ts'
import { RotatingFile } from './rotating-file.ts'

const FILE_LIMIT = 2 * 1024 * 1024
const OLDER_FILES = 3

/** From now on every entry is a line of the log file, and of the terminal where one is wanted. Gives its path. */
export function initializeLogger(userDataFolder: string, toTerminal: boolean): string {
  const file = new RotatingFile(join(userDataFolder, 'logs', 'kolvenpos.log'), FILE_LIMIT, OLDER_FILES)
  writeDiagnosticsTo({
    append({ level, scope, message }, text) {
      // never to the standard output: the self-checks print their one line there
      if (toTerminal) console.error(`${level.padEnd(5)} ${scope}: ${message}`)
      try {
        file.append(Buffer.from(`${text}\n`))
      } catch {
        // a log that can't be written must not stop what it reports on
      }
    },
  })
  recordDiagnostic('info', 'app', 'Logger initialized')
  return file.path
}
