import { toAsciiDigits } from '#common/unicode-text.ts'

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

/** A currency's point is no decimal point: "ر.س 1,500" and "Rs.1500". */
const WORDS = /\p{L}[\p{L}.]*/gu

/** For amount fields: keeps digits and one decimal point, with at most `maxFractionDigits` decimals. */
export function sanitizeDecimalInput(text: string, maxFractionDigits = 2): string {
  const [whole = '', ...fraction] = normalizeDigits(text.replace(WORDS, ''))
    .replace(/[^\d.]/g, '')
    .split('.')
  return fraction.length ? `${whole}.${fraction.join('').slice(0, maxFractionDigits)}` : whole
}

/** For number fields: also keeps a leading minus sign and any number of decimals. */
export const toNumericText = (text: string): string =>
  (text.startsWith('-') ? '-' : '') + sanitizeDecimalInput(text, Number.POSITIVE_INFINITY)

const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i

/** Parses a field's text; returns 0 if it isn't a number. */
export function parseDecimalInput(input: number | string | null | undefined): number {
  const text = normalizeDigits(String(input ?? '').trim())
  const value = typeof input === 'number' ? input : DECIMAL.test(text) ? Number(text) : 0
  return Number.isFinite(value) ? value : 0
}
export const parseMoneyAmount = parseDecimalInput

/** Rounds the binary value: 1.005 is stored as slightly less, and gives 1.00. */
export const formatDecimalInput = (value: number, fractionDigits = 2): string =>
  Number.isFinite(value) ? value.toFixed(fractionDigits) : '0'

export function formatDecimalInputTrimmed(value: number, maxFractionDigits = 2): string {
  const text = formatDecimalInput(value, maxFractionDigits)
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text
}
