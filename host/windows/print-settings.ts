import { WindowsError, wideText, windowsLibrary } from './calls.ts'
import { withPrinter } from './printer-handle.ts'

const spooler = windowsLibrary('winspool.drv', {
  DocumentPropertiesW: {
    arguments: ['pointer', 'pointer', 'pointer', 'pointer', 'pointer', 'uint32'],
    return: 'int32',
  },
})

/** Fields of a DEVMODE structure: where they lie, and the flag that says that they count. */
const FIELDS = {
  orientation: { at: 76, flag: 0x1 },
  /** One of Windows' numbers for paper. */
  paper: { at: 78, flag: 0x2 },
  /** In tenths of a millimetre, as the width. */
  height: { at: 80, flag: 0x4 },
  width: { at: 82, flag: 0x8 },
  copies: { at: 86, flag: 0x100 },
  /** 1 prints on one side, 2 and 3 on both. */
  sides: { at: 94, flag: 0x1000 },
}
const FLAGS_AT = 72

/** An undefined field no longer counts. */
export type PrinterFields = Readonly<Partial<Record<keyof typeof FIELDS, number | undefined>>>

const READ = 2
const WRITE = 8
const OK = 1

/** What the user has set for a printer, as Windows takes it for a job. */
export const ownSettings = (printerName: string): Buffer => askDriver(printerName, null)

/** The driver checks the new fields, and completes the others. */
export function changeSettings(printerName: string, settings: Buffer, fields: PrinterFields): Buffer {
  const changed = Buffer.from(settings)
  let flags = changed.readUInt32LE(FLAGS_AT)
  for (const [name, { at, flag }] of Object.entries(FIELDS)) {
    if (!(name in fields)) continue
    const value = fields[name as keyof typeof FIELDS]
    flags = value === undefined ? flags & ~flag : flags | flag
    changed.writeInt16LE(value ?? 0, at)
  }
  changed.writeUInt32LE(flags >>> 0, FLAGS_AT)
  return askDriver(printerName, changed)
}

export const printsOnBothSides = (settings: Buffer): boolean =>
  (settings.readUInt32LE(FLAGS_AT) & FIELDS.sides.flag) !== 0 && settings.readInt16LE(FIELDS.sides.at) > 1

function askDriver(printerName: string, given: Buffer | null): Buffer {
  const name = wideText(printerName)
  const { DocumentPropertiesW } = spooler()
  return withPrinter(printerName, printer => {
    const length = DocumentPropertiesW(null, printer, name, null, null, 0)
    if (length <= 0) throw new WindowsError('DocumentProperties')
    const settings = Buffer.alloc(length)
    const mode = given ? READ | WRITE : READ
    if (DocumentPropertiesW(null, printer, name, settings, given, mode) !== OK)
      throw new WindowsError('DocumentProperties')
    return settings
  })
}
