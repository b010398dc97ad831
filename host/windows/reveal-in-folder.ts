import { WindowsError, wideText, windowsLibrary } from './calls.ts'
import { ownerInFront } from './in-front.ts'

const shell32 = windowsLibrary('shell32.dll', {
  ILCreateFromPathW: { arguments: ['pointer'], return: 'pointer' },
  SHOpenFolderAndSelectItems: { arguments: ['pointer', 'uint32', 'pointer', 'uint32'], return: 'int32' },
})

/** Opens the folder of a file, with the file selected. */
export function revealInFolder(path: string): void {
  ownerInFront() // so that the folder's window may come to the front too
  const file = shell32().ILCreateFromPathW(wideText(path)) // freed with the process
  const result = shell32().SHOpenFolderAndSelectItems(file, 0, null, 0)
  if (result < 0) throw new WindowsError('SHOpenFolderAndSelectItems', result)
}
