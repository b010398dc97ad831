import { join } from 'node:path'
import { recordDiagnostic, writeDiagnosticsTo } from './diagnostic-log.ts'
import { RotatingFile } from './rotating-file.ts'

const FILE_LIMIT = 2 * 1024 * 1024
const OLDER_FILES = 3

/** Writes every entry from now on to the log file, and optionally to the terminal. Returns the file's path. */
export function initializeLogger(userDataFolder: string, toTerminal: boolean): string {
  const file = new RotatingFile(join(userDataFolder, 'logs', 'kolvenpos.log'), FILE_LIMIT, OLDER_FILES)
  writeDiagnosticsTo({
    append({ level, scope, message }, text) {
      // never to the standard output: the self-checks print their one line there
      if (toTerminal) console.error(`${level.padEnd(5)} ${scope}: ${message}`)
      try {
        file.append(Buffer.from(`${text}\n`))
      } catch {
        // a failed log write must not fail the operation that is being logged
      }
    },
  })
  recordDiagnostic('info', 'app', 'Logger initialized')
  return file.path
}
