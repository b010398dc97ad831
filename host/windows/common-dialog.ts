import { windowsLibrary } from './calls.ts'

const comdlg32 = windowsLibrary('comdlg32.dll', {
  GetSaveFileNameW: { arguments: ['pointer'], return: 'int32' },
  PrintDlgW: { arguments: ['pointer'], return: 'int32' },
  CommDlgExtendedError: { return: 'uint32' },
})

/** Shows one of Windows' ready-made dialogs, which writes its answer into the request. False when the user cancelled. */
export function showCommonDialog(call: 'GetSaveFileNameW' | 'PrintDlgW', request: Buffer): boolean {
  if (comdlg32()[call](request)) return true
  // a number of the dialogs' own, for which Windows has no words
  const failure = comdlg32().CommDlgExtendedError()
  if (failure !== 0) throw new Error(`The dialog could not be shown. (${call}, ${failure})`)
  return false
}
