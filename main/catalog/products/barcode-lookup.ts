import { toAsciiDigits } from '#common/unicode-text.ts'

/** The forms under which a scanned or typed code may be stored, the likeliest first. */
export function barcodeLookupCandidates(text: string): string[] {
  const code = toAsciiDigits(text.trim())
  const candidates = [code]
  // scanners and labels disagree on the leading zero: UPC-A has 12 digits, the same code as EAN-13 has 13
  if (/^\d{12}$/.test(code)) candidates.push(`0${code}`)
  if (/^0\d{12}$/.test(code)) candidates.push(code.slice(1))
  candidates.push(code.toUpperCase())
  return [...new Set(candidates)].filter(Boolean)
}
