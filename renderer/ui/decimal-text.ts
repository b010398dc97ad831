import { toAsciiDigits } from '#common/unicode-text.ts'

/**
 * 1,250.75 and 1,250. and 1.250,75 and 1,250,000: a second separator shows that the first one groups.
 * Groups end with three digits, so a separator typed into 12.34 by mistake moves no point.
 */
const GROUPED =
  /(?<![\d.,])\d{1,3}([.,])(?:(?:\d{2,3}\1)*\d{3}(?!\1)(?:\.\d*|,\d+)|(?:\d{2,3}\1)+\d{3})(?![\d.,])/g

/** Writes digits and separators of Arabic and of grouped numbers the way a program reads them. */
export const normalizeDigits = (text: string): string =>
  toAsciiDigits(text)
    .replaceAll('\u066c', '')
    .replaceAll('\u066b', '.')
    .replace(GROUPED, (number, group: string) => number.replaceAll(group, ''))
    .replaceAll(',', '.')

/** What an amount field keeps of the text typed into it. */
export function sanitizeDecimalInput(text: string, maxFractionDigits = 2): string {
  const [whole = '', ...fraction] = normalizeDigits(text)
    .replace(/[^\d.]/g, '')
    .split('.')
  return fraction.length ? `${whole}.${fraction.join('').slice(0, maxFractionDigits)}` : whole
}

/** What a number field keeps: a leading minus sign as well, and any number of decimals. */
export const toNumericText = (text: string): string =>
  (text.startsWith('-') ? '-' : '') + sanitizeDecimalInput(text, Number.POSITIVE_INFINITY)

const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i

/** Reads a field's text. What isn't a number counts as 0. */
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
