/*
 * Lists the printers twice, each time through `runInDesk` with the real system, and expects the
 * same answer; skipped outside Windows.
 */
import { expect, test } from 'vitest'
import { thisSystem } from '../this-system.ts'
import { runInDesk } from './desk.ts'

test.runIf(process.platform === 'win32')('a process of our own names the printers, twice', async () => {
  const ending = new AbortController().signal
  const names = await runInDesk(thisSystem, 'listPrinters', undefined, ending)
  expect(names).toEqual(await runInDesk(thisSystem, 'listPrinters', undefined, ending))
})
