import { toAsciiDigits } from './unicode-text.ts'

/** Letters that many people write for each other, beside those that differ by a mark alone. */
const ALIKE: ReadonlyMap<string, string> = new Map([
  ['ٱ', 'ا'],
  ['ى', 'ي'],
  ['ة', 'ه'],
])

/**
 * A name as every search compares it, the stored one and the typed one alike. Case, accents, Arabic marks and stretching
 * don't count. The hamza is such a mark where it sits on a letter (أ إ آ are ا, ؤ is و, ئ is ي), but not alone (ء).
 */
export function plainText(text: string): string {
  const letters = /^[ -~]*$/.test(text)
    ? text
    : toAsciiDigits(text.normalize('NFKD'))
        .replace(/[\p{M}\p{Cf}ـ]/gu, '')
        .replace(/[ٱىة]/g, letter => ALIKE.get(letter) ?? letter)
  return letters.toLowerCase().replace(/\s+/g, ' ').trim()
}
