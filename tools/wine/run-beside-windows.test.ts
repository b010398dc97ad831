/*
 * Checks when a command is run again, with a shell script that counts its own runs in a file.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { TEST_FAILED } from './name-failures.ts'
import { runBesideWindows } from './run-beside-windows.ts'

test.each([
  ['passes', ['exit 0'], 0],
  ['fails', ['exit 1'], 1],
  ['crashes and then passes', ['exit 99', 'exit 0'], 0],
  ['crashes and then fails', ['exit 99', 'exit 1'], 1],
  ['crashes twice', ['exit 99', 'exit 99'], 99],
  ['crashes after a test has failed', [`echo '${TEST_FAILED}a sale'; exit 99`], 99],
])('a run that %s', async (_, runs, code) => {
  vi.spyOn(console, 'log').mockReturnValue()
  const count = join(temporaryFolder(), 'count')
  // `$0` is the count file: each run adds a line, and the number of lines picks the ending, so a
  // second run takes `2)`.
  const script = `echo >> "$0"; case $(wc -l < "$0") in ${runs.map((run, n) => `${n + 1}) ${run};;`).join(' ')} esac`
  expect((await runBesideWindows('stories', ['sh', '-c', script, count])).code).toBe(code)
  // One newline for each run, so a repeat too many or too few fails here.
  expect(readFileSync(count, 'utf8')).toHaveLength(runs.length)
})
