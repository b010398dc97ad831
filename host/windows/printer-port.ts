import { textAt, windowsLibrary } from './calls.ts'
import { withPrinter } from './printer-handle.ts'

const spooler = windowsLibrary('winspool.drv', {
  GetPrinterW: { arguments: ['pointer', 'uint32', 'pointer', 'uint32', 'pointer'], return: 'int32' },
})

/** Here each job goes into a file that Windows asks for. */
const FILE_PORT = 'PORTPROMPT:'

/** Where the texts lie in Windows' records: level 5 is known without asking the printer's server. */
const PORT = { level: 5, at: 8 }
const DRIVER = { level: 2, at: 32 }

/** True for "Microsoft Print to PDF", whatever the user calls it: its driver has that name in every language. */
export const makesPdf = (printerName: string): boolean =>
  withPrinter(
    printerName,
    printer => textOf(printer, PORT) === FILE_PORT && /pdf/i.test(textOf(printer, DRIVER)),
  )

/** Empty for a printer that doesn't say: it prints as any other. */
function textOf(printer: bigint, { level, at }: typeof PORT): string {
  const needed = Buffer.alloc(4)
  spooler().GetPrinterW(printer, level, null, 0, needed)
  const record = Buffer.alloc(needed.readUInt32LE())
  const isKnown = spooler().GetPrinterW(printer, level, record, record.length, needed)
  return isKnown ? textAt(record.readBigUInt64LE(at)) : ''
}
