/*
 * Lets tests watch and operate a real window through user32. `findDialog` waits until a window
 * with the title is visible, then returns functions that share its handle. Those that press or
 * close only post a message, so a test has to poll `isOpen` to know that the window is gone.
 */
import { expect } from 'vitest'
import { textIn, wideText, windowsLibrary } from './calls.ts'

const user32 = windowsLibrary('user32.dll', {
  FindWindowW: { arguments: ['pointer', 'pointer'], return: 'pointer' },
  GetDlgItem: { arguments: ['pointer', 'int32'], return: 'pointer' },
  GetForegroundWindow: { return: 'pointer' },
  GetWindowLongW: { arguments: ['pointer', 'int32'], return: 'int32' },
  GetWindowTextW: { arguments: ['pointer', 'pointer', 'int32'], return: 'int32' },
  IsWindowVisible: { arguments: ['pointer'], return: 'int32' },
  PostMessageW: { arguments: ['pointer', 'uint32', 'int64', 'int64'], return: 'int32' },
  SetForegroundWindow: { arguments: ['pointer'], return: 'int32' },
  SendMessageW: { arguments: ['pointer', 'uint32', 'int64', 'pointer'], return: 'int64' },
})

const EXTENDED_STYLE = -20
const TOPMOST = 0x8
const SET_TEXT = 0xc
const COMMAND = 0x111
const CLOSE = 0x10
const FILE_NAME = 1148

/** A dialog on the screen, found by the title of its window. Its buttons have Windows' numbers: 1 is OK or Save. */
export async function findDialog(title: string) {
  let dialog = 0n
  // it exists before it is shown, but loses what is pressed until then
  const isShown = () => {
    // The whole title has to match. While there is no such window the handle is 0, which counts as
    // not visible, and the poll goes on.
    dialog = user32().FindWindowW(null, wideText(title))
    return user32().IsWindowVisible(dialog) !== 0
  }
  await expect.poll(isShown).toBe(true)
  return {
    isOpen: () => user32().IsWindowVisible(dialog) !== 0,
    hasKeyboard: () => user32().GetForegroundWindow() === dialog,
    takeKeyboard: () => void user32().SetForegroundWindow(dialog),
    isOnTop: () => (user32().GetWindowLongW(dialog, EXTENDED_STYLE) & TOPMOST) !== 0,
    labelOf(button: number): string {
      const text = Buffer.alloc(1000)
      // The size is given in UTF-16 characters, not bytes: 1000 bytes hold 500, with the closing
      // zero.
      user32().GetWindowTextW(user32().GetDlgItem(dialog, button), text, text.length / 2)
      return textIn(text)
    },
    typeFileName(name: string) {
      // Sent, not posted: the call returns after the field has handled the text, so a press that
      // follows finds the name in place.
      user32().SendMessageW(user32().GetDlgItem(dialog, FILE_NAME), SET_TEXT, 0n, wideText(name))
    },
    // Posted, because a sent message would block the test until the dialog had dealt with the
    // press.
    press: (button: number) => void user32().PostMessageW(dialog, COMMAND, BigInt(button), 0n),
    close: () => void user32().PostMessageW(dialog, CLOSE, 0n, 0n),
  }
}
