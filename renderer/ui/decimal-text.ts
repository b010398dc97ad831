import { normalizeDigits } from '#common/normalize-digits.ts'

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
