import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { eventually, NotYet, startPatienceMs } from './eventually.ts'

/** As the debugging port: the browser chooses a free one, and writes it into its profile folder. */
export const ANY_PORT = '0'

/** What the last browser on this profile folder has left there: its port, and a name of its own. */
export function lastStart(profile: string): string {
  const file = join(profile, 'DevToolsActivePort')
  return existsSync(file) ? readFileSync(file, 'utf8') : ''
}

/** Waits for the next browser on this profile folder. */
export function nextStart(profile: string, last: string): Promise<string> {
  return eventually(async () => {
    const start = lastStart(profile)
    if (start === last || !start.includes('\n')) throw new NotYet('No browser came up')
    return start
  }, startPatienceMs)
}

export const portOf = (start: string): number => Number.parseInt(start, 10)
