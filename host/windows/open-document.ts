import { structure, WindowsError, wideText, windowsLibrary } from './calls.ts'
import { ownerInFront } from './in-front.ts'

const shell32 = windowsLibrary('shell32.dll', {
  ShellExecuteExW: { arguments: ['pointer'], return: 'int32' },
})

const UNTIL_IT_IS_OPEN = 0x100
const WITHOUT_DIALOGS = 0x400
const SHOWN = 1

/**
 * Opens a file or an address with the program that the user has for it. Windows would run a program just so: the caller
 * checks what it is.
 */
export function openDocument(target: string): void {
  const request = structure([
    // SHELLEXECUTEINFOW
    ['u32', 112],
    ['u32', UNTIL_IT_IS_OPEN | WITHOUT_DIALOGS],
    ['pointer', ownerInFront()], // so that the viewer may come to the front too
    ['pointer', null],
    ['pointer', wideText(target)],
    ['pointer', null],
    ['pointer', null],
    ['i32', SHOWN],
    ['pointer', null],
    ['pointer', null],
    ['pointer', null],
    ['pointer', null],
    ['u32', 0],
    ['pointer', null],
    ['pointer', null],
  ])
  if (!shell32().ShellExecuteExW(request)) throw new WindowsError('ShellExecuteEx')
}
