import { toAsciiDigits } from './unicode-text.ts'

/** 1,250 and 1,250,000. A lone comma needs a number in front that doesn't begin with 0: 0,250 is a fraction. */
const GROUPS = /^(?:[1-9]\d{0,2},\d{3}|0*[1-9]\d{0,2}([.,])(?:\d{2,3}\1)+\d{3})$/

/** 1,250.75 and 1.250,75, and 1,250,75 as well: whatever follows complete groups is the fraction. */
const GROUPS_AND_FRACTION =
  /^(0*[1-9]\d{0,2}(?:,(?:\d{2,3},)*\d{3}|\.(?:\d{2,3}\.)*\d{3}(?=[.,]\d)))[.,](\d*)[.,]*$/

const withoutSeparators = (number: string): string => number.replace(/[.,]/g, '')

function withDecimalPoint(number: string): string {
  if (GROUPS.test(number)) return withoutSeparators(number)
  const [, whole, fraction] = GROUPS_AND_FRACTION.exec(number) ?? []
  return whole ? `${withoutSeparators(whole)}.${fraction}` : number.replaceAll(',', '.')
}

/** Converts Arabic digits to ASCII, drops thousands separators, and makes the decimal separator a point. */
export const normalizeDigits = (text: string): string =>
  toAsciiDigits(text)
    .replaceAll('\u066c', '')
    .replaceAll('\u066b', '.')
    .replaceAll('\u060c', ',')
    .replace(/[\d.,]+/g, withDecimalPoint)
