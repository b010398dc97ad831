import { toAsciiDigits } from './unicode-text.ts'

/** Letters that many people write for each other, or that a Persian or Urdu keyboard has instead. */
const ALIKE: ReadonlyMap<string, string> = new Map([
  ['ٱ', 'ا'],
  ['ى', 'ي'],
  ['ی', 'ي'],
  ['ة', 'ه'],
  ['ہ', 'ه'],
  ['ھ', 'ه'],
  ['ە', 'ه'],
  ['ۃ', 'ه'],
  ['ک', 'ك'],
])
const ANY_ALIKE = new RegExp(`[${[...ALIKE.keys()].join('')}]`, 'g')

/** "عبد الله" is written "عبدالله" as well. */
const BLANK_BEHIND_ABD = /(?<=(?<!\S)(?:ال)?عبد) (?=ا)/g

/**
 * A name as every search compares it, the stored one and the typed one alike. Case, accents, Arabic marks and stretching
 * don't count. The hamza is such a mark where it sits on a letter (أ إ آ are ا, ؤ is و, ئ is ي), but not alone (ء).
 */
export function plainText(text: string): string {
  if (/^[ -~]*$/.test(text)) return withSingleBlanks(text.toLowerCase())
  const letters = toAsciiDigits(text.normalize('NFKD'))
    .replace(/[\p{M}\p{Cf}ـ]/gu, '')
    .replace(ANY_ALIKE, letter => ALIKE.get(letter) ?? letter)
  return withSingleBlanks(letters.toLowerCase()).replace(BLANK_BEHIND_ABD, '')
}

const withSingleBlanks = (text: string): string => text.replace(/[\s\p{Cc}]+/gu, ' ').trim()
