import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { eventually, NotYet } from './eventually.ts'

/** With this debugging port the browser picks a free one, and writes it to its profile folder. */
export const ANY_PORT = '0'

/** The `DevToolsActivePort` file of the last browser on this profile: its port and a unique id. */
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
  })
}

export const portOf = (start: string): number => Number.parseInt(start, 10)
