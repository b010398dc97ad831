/*
 * Drives the real dialogs on Windows, and is skipped on other systems. A test starts a request
 * without awaiting it, finds the window by its title, presses a button, and only then awaits the
 * answer. Requests go through `createDialogs`, except one that calls `runInDesk` to see the answer
 * below that layer. Folder and abort controller are made anew for each test, and `ending` reaches
 * every request.
 */
import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { thisSystem } from '../this-system.ts'
import { runInDesk } from '../windows/desk.ts'
import { findDialog } from '../windows/test-dialogs.ts'
import { createDialogs } from './index.ts'

const filter = { name: 'Excel', extension: 'xlsx' }
/**
 * Also confirms the folder dialog below.
 */
const SAVE = 1
const CANCEL = 2
const AGREE = 6

describe.runIf(process.platform === 'win32')("Windows' own dialogs", () => {
  let folder: string
  let ending: AbortController
  beforeEach(() => {
    // not among the temporary files: the dialog lists no hidden folders
    folder = mkdtempSync('C:\\kolven-حوارات-')
    ending = new AbortController()
  })
  afterEach(() => {
    // Aborting first ends a dialog that a failed test left open, before its folder is removed.
    ending.abort()
    rmSync(folder, { recursive: true })
  })
  const open = () => createDialogs(thisSystem, { documents: async () => folder }, ending.signal)

  test('a file is named in Arabic, gets its extension, and replaces another only when asked', async () => {
    // The typed name "1.2" lacks the extension, so it meets this file only once ".xlsx" is added.
    // The ".2" must not pass for an extension.
    writeFileSync(join(folder, 'المبيعات 1.2.xlsx'), 'old')
    const saving = open().saveFile({ title: 'Save', proposed: join(folder, 'فاتورة.xlsx'), filter })
    const first = await findDialog('Save')
    expect(first.isOnTop()).toBe(true)
    first.typeFileName('المبيعات 1.2')
    first.press(SAVE)
    // Both dialogs are titled "Save". Without this wait, the next search could find the first one
    // again.
    await expect.poll(first.isOpen).toBe(false)
    const second = await findDialog('Save')
    second.typeFileName('المبيعات 1.3')
    second.press(SAVE)
    expect(await saving).toBe(join(folder, 'المبيعات 1.3.xlsx'))
  })

  test('Windows adds a short extension itself, so it asks about the file that would be replaced', async () => {
    const file = { title: 'Short', folder, name: 'a.pdf', filter: { name: 'PDF', extension: 'pdf' } }
    const choosing = runInDesk(thisSystem, 'chooseFileToSave', file, ending.signal)
    const dialog = await findDialog('Short')
    dialog.typeFileName('فاتورة')
    dialog.press(SAVE)
    expect(await choosing).toBe(join(folder, 'فاتورة.pdf'))
  })

  // again when another test's window has taken the keyboard
  test('a dialog takes the keyboard, and gives it back to the till', { retry: 5 }, async () => {
    const soon = { timeout: 5000 }
    const program = spawn(join(process.env.SystemRoot ?? '', 'notepad.exe'))
    try {
      const till = await findDialog('Untitled - Notepad')
      // The till must hold the keyboard before the dialog opens, or the last check would prove
      // nothing about giving it back.
      await expect.poll(till.hasKeyboard, soon).toBe(true)
      const saving = open().saveFile({ title: 'Keyboard', proposed: 'a.xlsx', filter })
      const dialog = await findDialog('Keyboard')
      await expect.poll(dialog.hasKeyboard, soon).toBe(true)
      dialog.press(CANCEL)
      await saving
      await expect.poll(till.hasKeyboard, soon).toBe(true)
    } finally {
      // `ending` closes only the dialogs, so this program has to be ended here, even after a
      // failure.
      program.kill()
    }
  })

  test('a folder is chosen, starting at the proposed one', async () => {
    const choosing = open().chooseFolder({ title: 'Archive', proposed: folder })
    ;(await findDialog('Browse for Folder')).press(SAVE)
    // Nothing was selected in the dialog, so this answer shows that it started at the proposed
    // folder.
    expect(await choosing).toBe(folder)
  })

  // The answer is an index into `buttons`: agreeing gives 1, while cancelling or closing the
  // window gives 0, the `cancelButton`.
  test.each([
    [AGREE, 1],
    [CANCEL, 0],
    [undefined, 0],
  ])('a question has our own buttons, and pressing %s answers %s', async (button, answer) => {
    const asking = open().ask({
      title: 'النقل',
      message: "نورة's & $(id)",
      buttons: ['إلغاء', 'نقل البيانات وإعادة التشغيل'],
      cancelButton: 0,
    })
    const dialog = await findDialog('النقل')
    expect([CANCEL, AGREE].map(dialog.labelOf)).toEqual(['إلغاء', 'نقل البيانات وإعادة التشغيل'])
    if (button) dialog.press(button)
    else dialog.close()
    expect(await asking).toBe(answer)
  })

  test('a dialog that is open when the application quits is closed, as cancelled', async () => {
    const saving = open().saveFile({ title: 'Quit', proposed: 'a.xlsx', filter })
    const dialog = await findDialog('Quit')
    ending.abort()
    // `SystemDialogs` rejects when `ending` ends a dialog; callers of `createDialogs` get null
    // instead, as after a cancel.
    expect(await saving).toBeNull()
    await expect.poll(dialog.isOpen).toBe(false)
  })

  test('what Windows refuses is no cancel', async () => {
    // A NUL character can't be part of a path. The request must reject with a reason, since null
    // would look like the user's choice.
    const saving = open().saveFile({ proposed: 'a\0b.xlsx', filter })
    await expect(saving).rejects.toMatchObject({
      reason: { code: 'dialogFailed' },
      cause: expect.stringContaining('NUL'),
    })
  })
})
