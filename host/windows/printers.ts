/*
 * Asks Windows for the names of the local and connected printers, with a buffer that grows until
 * the list fits.
 */
import { textAt, WindowsError, windowsLibrary } from './calls.ts'

const spooler = windowsLibrary('winspool.drv', {
  EnumPrintersW: {
    arguments: ['uint32', 'pointer', 'uint32', 'pointer', 'uint32', 'pointer', 'pointer'],
    return: 'int32',
  },
})

const LOCAL_AND_CONNECTED = 2 | 4
/** The level that asks no printer over the network. */
const NAMES_ONLY = 4
/**
 * Two pointers of 8 bytes and a number of 4, padded to 24. The name's pointer comes first.
 */
const RECORD_BYTES = 24
const TOO_SMALL = 122

export function listPrinters(): string[] {
  const needed = Buffer.alloc(4)
  const count = Buffer.alloc(4)
  let list = Buffer.alloc(16_384)
  const read = () =>
    spooler().EnumPrintersW(LOCAL_AND_CONNECTED, null, NAMES_ONLY, list, list.length, needed, count)
  // A loop, not one retry: the list may grow again between two calls.
  while (!read()) {
    const failure = new WindowsError('EnumPrinters')
    if (failure.code !== TOO_SMALL) throw failure
    list = Buffer.alloc(needed.readUInt32LE())
  }
  return Array.from({ length: count.readUInt32LE() }, (_, index) =>
    textAt(list.readBigUInt64LE(index * RECORD_BYTES)),
  )
}
