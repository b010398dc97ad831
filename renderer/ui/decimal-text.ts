import { toAsciiDigits } from '#common/unicode-text.ts'

/**
 * Matches numbers with thousands separators, recognised by a second separator: "1,250.75", "1,250.",
 * "1.250,75", "1,250,000". The last group must have three digits, so a stray separator in 12.34 doesn't
 * match.
 */
const GROUPED =
  /(?<![\d.,])\d{1,3}([.,])(?:(?:\d{2,3}\1)*\d{3}(?!\1)(?:\.\d*|,\d+)|(?:\d{2,3}\1)+\d{3})(?![\d.,])/g

/** Matches 1,500, where the comma has no second separator to tell by: three last digits make it a thousands mark. */
const LONE_THOUSANDS = /(?<![\d.,])([1-9]\d{0,2}),(\d{3})(?![\d.,])/g

/** Converts Arabic digits to ASCII, drops thousands separators, and makes the decimal separator a point. */
export const normalizeDigits = (text: string): string =>
  toAsciiDigits(text)
    .replaceAll('\u066c', '')
    .replaceAll('\u066b', '.')
    .replace(GROUPED, (number, group: string) => number.replaceAll(group, ''))
    .replace(LONE_THOUSANDS, '$1$2')
    .replaceAll(',', '.')

/** For amount fields: keeps digits and one decimal point, with at most `maxFractionDigits` decimals. */
export function sanitizeDecimalInput(text: string, maxFractionDigits = 2): string {
  const [whole = '', ...fraction] = normalizeDigits(text)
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
