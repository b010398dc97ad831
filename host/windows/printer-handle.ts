/*
 * Lends an open printer handle to a callback, and closes it also when the callback throws.
 */
import { WindowsError, wideText, windowsLibrary } from './calls.ts'

const spooler = windowsLibrary('winspool.drv', {
  OpenPrinterW: { arguments: ['pointer', 'pointer', 'pointer'], return: 'int32' },
  ClosePrinter: { arguments: ['pointer'], return: 'int32' },
})

/** Opens a printer to ask something about it. */
export function withPrinter<Answer>(printerName: string, ask: (printer: bigint) => Answer): Answer {
  const handle = Buffer.alloc(8)
  if (!spooler().OpenPrinterW(wideText(printerName), handle, null)) throw new WindowsError('OpenPrinter')
  const printer = handle.readBigUInt64LE()
  try {
    // The handle closes as soon as `ask` returns, so a promise from it would go on with a closed
    // printer.
    return ask(printer)
  } finally {
    spooler().ClosePrinter(printer)
  }
}
