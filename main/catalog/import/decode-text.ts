import { isUtf8 } from 'node:buffer'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'

/** Reads a text file in any of the encodings in which a spreadsheet program saves one here. */
export function decodeText(bytes: Buffer): string {
  try {
    return new TextDecoder(encodingOf(bytes), { fatal: true }).decode(bytes)
  } catch {
    throw refusal(fileMessages.foreignCsv)
  }
}

function encodingOf(bytes: Buffer): string {
  const mark = bytes.toString('hex', 0, 2)
  const headers = bytes.subarray(0, bytes.indexOf('\n'))
  if (mark === 'fffe' || isUtf16(headers, 1)) return 'utf-16le'
  if (mark === 'feff' || isUtf16(headers, 0)) return 'utf-16be'
  return isUtf8(bytes) || isDamagedUtf8(bytes) ? 'utf-8' : 'windows-1256'
}

/**
 * Whether every other byte, from the first or the second on, is as low as the upper one of a Latin or Arabic letter.
 * Commas and Latin letters have a zero there, which no other encoding has.
 */
const isUtf16 = (text: Buffer, upper: 0 | 1): boolean =>
  text.includes(0) && text.every((byte, index) => index % 2 !== upper || byte < 0x20)

/** Where most letters beyond ASCII can be read, the few others are damaged, and not in another encoding. */
function isDamagedUtf8(bytes: Buffer): boolean {
  const foreign = bytes.toString().replace(/\p{ASCII}+/gu, '')
  return foreign.replaceAll('\uFFFD', '').length > foreign.length / 2
}
