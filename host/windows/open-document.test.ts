/*
 * Opens a path that doesn't exist in two ways: `openFile` turns the failure into false, while the
 * desk rejects with the reason.
 */
import { expect, test } from 'vitest'
import { openFile } from '../open-file.ts'
import { thisSystem } from '../this-system.ts'
import { runInDesk } from './desk.ts'

test.runIf(process.platform === 'win32')(
  'a document that cannot be opened is reported with the reason',
  async () => {
    const missing = 'C:\\لا يوجد\\a.pdf'
    expect(await openFile(thisSystem, missing)).toBe(false)
    const opening = runInDesk(thisSystem, 'openDocument', missing, new AbortController().signal)
    // Some words must precede the call's name and error number.
    await expect(opening).rejects.toThrow(/\w+ .*\(ShellExecuteEx, \d+\)/)
  },
)
