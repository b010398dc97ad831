const ARABIC_ZERO = 0x0660
const EXTENDED_ARABIC_ZERO = 0x06f0

const toAsciiDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, digit => {
    const code = digit.charCodeAt(0)
    return String(code - (code < EXTENDED_ARABIC_ZERO ? ARABIC_ZERO : EXTENDED_ARABIC_ZERO))
  })

/** The forms under which a scanned or typed code may be stored, the likeliest first. */
export function barcodeLookupCandidates(text: string): string[] {
  const code = toAsciiDigits(text.trim())
  const candidates = [code]
  // scanners and labels differ on the first zero of a code that has 13 digits
  if (/^\d{12}$/.test(code)) candidates.push(`0${code}`)
  if (/^0\d{12}$/.test(code)) candidates.push(code.slice(1))
  candidates.push(code.toUpperCase())
  return [...new Set(candidates)].filter(Boolean)
}
