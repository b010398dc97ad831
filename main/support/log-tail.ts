/*
 * Gives the last 200 KB of the log as text, or a fixed note if the file can't be read.
 */
import { readFile } from 'node:fs/promises'

const LOG_TAIL_BYTES = 200 * 1024

export const readLogTail = (logFile: string): Promise<string> =>
  readFile(logFile).then(
    log => log.subarray(-LOG_TAIL_BYTES).toString(),
    () => '(log file not available)',
  )
