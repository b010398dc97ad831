import { toAsciiDigits } from './unicode-text.ts'

/** 1,250 and 1,250,000. A lone comma needs a number in front that doesn't begin with 0: 0,250 is a fraction. */
const GROUPS = /^(?:[1-9]\d{0,2},\d{3}|0*[1-9]\d{0,2}([.,])(?:\d{2,3}\1)+\d{3})$/

/** 1,250.75 and 1.250,75, and 1,250,75 as well: whatever follows complete groups is the fraction. */
const GROUPS_AND_FRACTION =
  /^(0*[1-9]\d{0,2}(?:,(?:\d{2,3},)*\d{3}|\.(?:\d{2,3}\.)*\d{3}(?=[.,]\d)))[.,](\d*)[.,]*$/

/** 2,375 and 2.375: thousands or a fraction. */
const UNCLEAR = /^[1-9]\d{0,2}[.,]\d{3}$/

export type DecimalMark = '.' | ','

const withoutSeparators = (number: string): string => number.replace(/[.,]/g, '')

function withDecimalPoint(number: string, mark?: DecimalMark): string {
  if (mark && UNCLEAR.test(number))
    return number.includes(mark) ? number.replace(mark, '.') : withoutSeparators(number)
  if (GROUPS.test(number)) return withoutSeparators(number)
  const [, whole, fraction] = GROUPS_AND_FRACTION.exec(number) ?? []
  return whole ? `${withoutSeparators(whole)}.${fraction}` : number.replaceAll(',', '.')
}

const withAsciiNumbers = (text: string): string =>
  toAsciiDigits(text).replaceAll('\u066c', '').replaceAll('\u066b', '.').replaceAll('\u060c', ',')

/**
 * Converts Arabic digits to ASCII, drops thousands separators, and makes the decimal separator a point. `mark` is the
 * known decimal separator of the text.
 */
export const normalizeDigits = (text: string, mark?: DecimalMark): string =>
  withAsciiNumbers(text).replace(/[\d.,]+/g, number => withDecimalPoint(number, mark))

/** The decimal separator that these texts show: a comma by 12,50 or 1.250.000, none by 2,375 or if they disagree. */
export function decimalMarkOf(texts: Iterable<string>): DecimalMark | undefined {
  const shown = new Set<DecimalMark>()
  for (const text of texts) {
    if (/[\u066b\u066c]/.test(text)) continue // the Arabic separators say nothing of the others
    const [, number = '', last] = /^[+-]?([\d.,]*([.,])\d*)$/.exec(withAsciiNumbers(text)) ?? []
    if (!last || UNCLEAR.test(number)) continue
    const isComma = last === ','
    if (number.indexOf(last) === number.lastIndexOf(last)) shown.add(isComma ? ',' : '.')
    else if (GROUPS.test(number)) shown.add(isComma ? '.' : ',')
  }
  return shown.size === 1 ? [...shown][0] : undefined
}
