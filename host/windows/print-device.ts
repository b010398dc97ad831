import { structure, WindowsError, wideText, windowsLibrary } from './calls.ts'

const gdi = windowsLibrary('gdi32.dll', {
  CreateDCW: { arguments: ['pointer', 'pointer', 'pointer', 'pointer'], return: 'pointer' },
  DeleteDC: { arguments: ['pointer'], return: 'int32' },
  ResetDCW: { arguments: ['pointer', 'pointer'], return: 'pointer' },
  GetDeviceCaps: { arguments: ['pointer', 'int32'], return: 'int32' },
  StartDocW: { arguments: ['pointer', 'pointer'], return: 'int32' },
  StartPage: { arguments: ['pointer'], return: 'int32' },
  EndPage: { arguments: ['pointer'], return: 'int32' },
  EndDoc: { arguments: ['pointer'], return: 'int32' },
  AbortDoc: { arguments: ['pointer'], return: 'int32' },
  SetStretchBltMode: { arguments: ['pointer', 'int32'], return: 'int32' },
  StretchDIBits: {
    arguments: [
      // device; left, top, width and height there; the same in the picture
      ...(['pointer', 'int32', 'int32', 'int32', 'int32', 'int32', 'int32', 'int32', 'int32'] as const),
      // dots, their description, kind of palette, operation
      ...(['pointer', 'pointer', 'uint32', 'uint32'] as const),
    ],
    return: 'int32',
  },
})

/** The numbers of `GetDeviceCaps`. */
const CAPS = {
  width: 8,
  height: 10,
  dotsPerInchAcross: 88,
  dotsPerInchDown: 90,
  paperWidth: 110,
  paperHeight: 111,
  leftMargin: 112,
  topMargin: 113,
}
/** All in the printer's dots. Width and height are of the part that it can print on. */
export type DeviceSize = Readonly<Record<keyof typeof CAPS, number>>

/** A picture with its rows from the top, as Windows bitmaps have them: each filled up to four bytes. */
export interface Picture {
  readonly width: number
  readonly height: number
  readonly bitsPerDot: 1 | 24
  readonly rows: Uint8Array
}

export interface Place {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** A printer as Windows draws on it. */
export interface PrintDevice extends Disposable {
  /** The paper that the driver has under other settings: opening a printer anew can take it seconds. */
  sizeWith(settings: Buffer): DeviceSize
  /** False when the user cancels, as in the file dialog of a printer that writes PDFs. */
  startDocument(title: string): boolean
  /** Prints one page. */
  printPage(picture: Picture, place: Place): void
  skipPage(): void
  /** Hands the job to the system. A device that is disposed before takes it back. */
  endDocument(): void
}

const CANCELLED = [63, 1223]
const COPY = 0xcc0020
/** Leaves dots out when a picture is made smaller; the default would merge them into black. */
const PLAIN_STRETCH = 3

export function openPrintDevice(printerName: string, settings: Buffer): PrintDevice {
  const device = gdi().CreateDCW(null, wideText(printerName), null, settings)
  if (device === 0n) throw new WindowsError('CreateDC')
  let isOpen = false

  function succeed(call: 'StartPage' | 'EndPage' | 'EndDoc'): void {
    if (gdi()[call](device) <= 0) throw new WindowsError(call)
  }

  return {
    sizeWith(settings) {
      if (gdi().ResetDCW(device, settings) === 0n) throw new WindowsError('ResetDC')
      return Object.fromEntries(
        Object.entries(CAPS).map(([name, number]) => [name, gdi().GetDeviceCaps(device, number)]),
      ) as DeviceSize
    },
    startDocument(title) {
      const document = structure([
        // DOCINFOW
        ['i32', 40],
        ['pointer', wideText(title)],
        ['pointer', null],
        ['pointer', null],
        ['u32', 0],
      ])
      if (gdi().StartDocW(device, document) <= 0) {
        const failure = new WindowsError('StartDoc')
        if (CANCELLED.includes(failure.code)) return false
        throw failure
      }
      isOpen = true
      return true
    },
    printPage({ width, height, bitsPerDot, rows }, place) {
      succeed('StartPage')
      gdi().SetStretchBltMode(device, PLAIN_STRETCH)
      const target = [place.left, place.top, place.width, place.height] as const
      const format = bitmapFormat(width, height, bitsPerDot)
      if (gdi().StretchDIBits(device, ...target, 0, 0, width, height, rows, format, 0, COPY) <= 0)
        throw new WindowsError('StretchDIBits')
      succeed('EndPage')
    },
    skipPage() {
      succeed('StartPage')
      succeed('EndPage')
    },
    endDocument() {
      succeed('EndDoc')
      isOpen = false
    },
    [Symbol.dispose]() {
      if (isOpen) gdi().AbortDoc(device)
      gdi().DeleteDC(device)
    },
  }
}

/** A BITMAPINFO structure. The palette is only read for one bit a dot: black, then white. */
const bitmapFormat = (width: number, height: number, bitsPerDot: number): Buffer =>
  structure([
    ['u32', 40],
    ['i32', width],
    ['i32', -height], // from the top
    ['u16', 1],
    ['u16', bitsPerDot],
    ['u32', 0],
    ['u32', 0],
    ['i32', 0],
    ['i32', 0],
    ['u32', 0],
    ['u32', 0],
    ['u32', 0x000000],
    ['u32', 0xffffff],
  ])
