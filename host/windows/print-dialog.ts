import { bytesAt, structure, textIn, windowsLibrary } from './calls.ts'
import { showCommonDialog } from './common-dialog.ts'
import { dialogInFront } from './in-front.ts'

const memory = windowsLibrary('kernel32.dll', {
  GlobalLock: { arguments: ['pointer'], return: 'pointer' },
  GlobalSize: { arguments: ['pointer'], return: 'uint64' },
  GlobalUnlock: { arguments: ['pointer'], return: 'int32' },
  GlobalFree: { arguments: ['pointer'], return: 'pointer' },
})

export interface ChosenPrinter {
  readonly printerName: string
  readonly copies: number
  /** What the user has set in the dialog, such as both sides of the paper. */
  readonly settings: Buffer
}

/** Neither a part of the pages nor a file can be chosen. */
const FLAGS = 0x4 | 0x8 | 0x80000 | 0x100000

/** Shows Windows' own print dialog; undefined when the user cancels. */
export const showPrintDialog = dialogInFront((owner, copies: number): ChosenPrinter | undefined => {
  const dialog = structure([
    // PRINTDLGW
    ['u32', 120],
    ['pointer', owner],
    ['pointer', null], // settings
    ['pointer', null], // names
    ['pointer', null],
    ['u32', FLAGS],
    ['u16', 0],
    ['u16', 0],
    ['u16', 0],
    ['u16', 0],
    ['u16', copies],
    ...Array.from({ length: 8 }, () => ['pointer', null] as const),
  ])
  if (!showCommonDialog('PrintDlgW', dialog)) return undefined
  const settings = takeMemory(dialog.readBigUInt64LE(16))
  const names = takeMemory(dialog.readBigUInt64LE(24))
  return {
    printerName: textIn(names.subarray(names.readUInt16LE(2) * 2)),
    copies: Math.max(1, dialog.readUInt16LE(52)),
    settings,
  }
})

/** The content of a piece of memory that Windows has left to its caller. */
function takeMemory(handle: bigint): Buffer {
  const { GlobalLock, GlobalSize, GlobalUnlock, GlobalFree } = memory()
  const bytes = bytesAt(GlobalLock(handle), Number(GlobalSize(handle)))
  GlobalUnlock(handle)
  GlobalFree(handle)
  return bytes
}
