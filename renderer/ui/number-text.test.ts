/*
 * Tables of cases for cleaning, parsing and formatting numbers. Digits and separators are first
 * normalized alone; then one raw text goes through the amount cleaner, the number cleaner and the
 * parser, so that their differences stand side by side. A simulated keyboard drives `typedNumber`
 * key by key, because there the meaning of a comma depends on the keys around it. The last tables
 * go the other way, from numbers to field text, money and disk sizes.
 */
import { expect, test } from 'vitest'
import { formatMoney } from '#common/format-money.ts'
import { normalizeDigits } from '#common/normalize-digits.ts'
import {
  formatDecimalInput,
  formatDecimalInputTrimmed,
  parseDecimalInput,
  sanitizeDecimalInput,
  toNumericText,
} from './decimal-text.ts'
import { formatDiskSpace } from './format-disk-space.ts'
import { typedNumber } from './typed-number.ts'

// A comma before three digits is dropped, `1,250` to `1250`, but `1,5` becomes `1.5`. Letters,
// spaces and signs come through, as the last case shows, so removing them is left to the cleaners.
test.each([
  ['١٢٣٫٤٥', '123.45'],
  ['۱۲۳', '123'],
  ['1٬234', '1234'],
  ['1,5', '1.5'],
  ['1,250', '1250'],
  ['1،5 -م', '1.5 -م'],
])('%s is normalized to %s', (text, normalized) => expect(normalizeDigits(text)).toBe(normalized))

// input, text in an amount field, text in a number field, parsed value
test.each([
  ['١٢٫٣٤٥', '12.34', '12.345', 12.345],
  ['-5', '5', '-5', -5],
  [' -3 ', '3', '3', -3],
  ['1-2', '12', '12', 0],
  ['1.2.3', '1.23', '1.23', 0],
  ['.5', '.5', '.5', 0.5],
  ['12.', '12.', '12.', 12],
  ['1،5', '1.5', '1.5', 1.5],
  ['abc', '', '', 0],
  ['', '', '', 0],
  [',', '.', '.', 0],
  ['0x10', '010', '010', 0],
  ['1,5', '1.5', '1.5', 1.5],
  // a lone comma is a thousands mark only where no decimal point would stand
  ['1,500', '1500', '1500', 1500],
  ['-١٢٣,٥٠٠', '123500', '-123500', -123_500],
  ['0,500', '0.50', '0.500', 0.5],
  ['1234,500', '1234.50', '1234.500', 1234.5],
  ['1,2345', '1.23', '1.2345', 1.2345],
  ['1.500', '1.50', '1.500', 1.5],
  ['1٫500', '1.50', '1.500', 1.5],
  // pasted with thousands separators
  ['1,234.5', '1234.5', '1234.5', 1234.5],
  ['1.250,00', '1250.00', '1250.00', 1250],
  ['-1,250,000.75', '1250000.75', '-1250000.75', -1_250_000.75],
  ['1,250,000', '1250000', '1250000', 1_250_000],
  ['1,50,000.75', '150000.75', '150000.75', 150_000.75],
  ['١٬٢٥٠٫٧٥', '1250.75', '1250.75', 1250.75],
  ['1,250.00 ر.س', '1250.00', '1250.00', 0],
  ['ر.س 1,500', '1500', '1500', 0],
  ['Rs.1500', '1500', '1500', 0],
  // the last separator after complete groups
  ['1,500,50', '1500.50', '1500.50', 1500.5],
  ['١،٥٠٠،٥٠', '1500.50', '1500.50', 1500.5],
  ['1.500.50', '1500.50', '1500.50', 1500.5],
  ['1,250,000,5', '1250000.5', '1250000.5', 1_250_000.5],
  ['1,500,', '1500.', '1500.', 1500],
  ['0,500,', '0.50', '0.500', 0],
  // a stray separator in a number that already has a decimal point
  ['12.34,', '12.34', '12.34', 0],
  ['12.3,4', '12.34', '12.34', 0],
  ['1.234,', '1.23', '1.234', 0],
])('"%s" is kept as "%s" or "%s" and read as %d', (text, amount, number, value) => {
  // An amount loses its sign and is cut, not rounded, to two decimals: `12.345` stays as `12.34`.
  expect(sanitizeDecimalInput(text)).toBe(amount)
  // A number field keeps all decimals, and a minus only as the first character: with a space
  // before it, ` -3 ` becomes `3`, although the parser reads -3.
  expect(toNumericText(text)).toBe(number)
  // The parser is stricter than the fields: a stray sign or letter makes the value 0 even where
  // digits are kept, so `1-2` shows `12` but reads as 0.
  expect(parseDecimalInput(text)).toBe(value)
})

// ⌫ is Backspace, ⌦ Delete, ← and ⇤ move the caret, ⇥ leaves the field and comes back
test.each([
  ['1,250.00', '1250.00', '1250.00'],
  ['١,٢٥٠٫٧٥', '1250.75', '1250.75'],
  ['۱٬۲۵۰٫۷۵', '1250.75', '1250.75'],
  ['١،٥', '1.5', '1.5'],
  ['١،٥٠٠', '1500', '1500'],
  ['-1,250,000.5', '1250000.5', '-1250000.5'],
  ['1,250,000', '1250000', '1250000'],
  ['1,50,000', '150000', '150000'],
  ['1,500,50', '1500.50', '1500.50'],
  ['1,500,50,', '1500.50', '1500.50'],
  ['1,3⌫2x50.5', '1250.5', '1250.5'],
  ['1,250.5,.', '1250.5', '1250.5'],
  ['1,5', '1.5', '1.5'],
  ['1,250', '1250', '1250'],
  ['1,2500', '12500', '12500'],
  ['1,250⌫5', '1255', '1255'],
  ['0,250', '0.25', '0.250'],
  ['12,34.', '12.34', '12.34'],
  ['1.250.', '1.25', '1.250'],
  ['1,25⇥0', '1.25', '1.250'],
  // Backspace takes back the key that made the comma a thousands mark
  ['1,500⌫', '1.50', '1.50'],
  ['1,5000⌫⌫', '1.50', '1.50'],
  ['1,500←⌦', '150', '150'],
  ['1500⌫⌫', '15', '15'],
  // in the middle, the caret stays behind what was typed
  ['2500⇤→,7', '27500', '27500'],
  ['2500←←,7', '25.70', '25.700'],
  ['2500←←،٧', '25.70', '25.700'],
  ['2500.5⇤→,7', '27500.5', '27500.5'],
  ['1234⇤→x٥⌫⌦6', '1634', '1634'],
  ['12.5⇤→→.3', '12.35', '12.35'],
  ['5⇤-1', '15', '-15'],
])('typing %s leaves "%s" in an amount field and "%s" in a number field', (keys, amount, number) => {
  expect([typeWith(keys, sanitizeDecimalInput), typeWith(keys, toNumericText)]).toEqual([amount, number])
})

/** Like the browser: a key acts on the shown text, at the caret. */
function typeWith(keys: string, clean: (text: string) => string): string {
  // One instance serves all keys of a case, because it remembers earlier ones until `forget`.
  // `1,250` ends as `1250`, but in `1,25⇥0` the memory is gone before the 0, which leaves `1.250`.
  const typed = typedNumber(clean)
  let field = { text: '', caret: 0 }
  for (const key of keys) {
    const { text, caret } = field
    const edit = (from: number, to: number, inserted = '') => {
      const edited = text.slice(0, from) + inserted + text.slice(to)
      // Cleaning can remove characters before the caret, so `typed.edit` returns both text and
      // caret. In `2500⇤→,7` the comma gives `2,500` with the caret at 2; cleaned, that is `2500`
      // with the caret at 1, and the 7 then makes `27500`.
      field = typed.edit({ text: edited, caret: from + inserted.length })
    }
    const moves: Record<string, number> = { '⇤': 0, '←': caret - 1, '→': caret + 1 }
    // Nothing is clamped: at caret 0 this would slice up to -1, which counts from the end of the
    // text, so a case must not press Backspace there.
    if (key === '⌫') edit(caret - 1, caret)
    else if (key === '⌦') edit(caret, caret + 1)
    else if (key === '⇥') typed.forget()
    else if (key in moves) {
      field = { text, caret: moves[key] ?? 0 }
      // Reaching the end of the text keeps the memory of earlier keys; any other position drops
      // it.
      if (field.caret !== text.length) typed.forget()
    } else edit(caret, caret, key)
  }
  return field.text
}

test('a field that takes no decimals keeps the point', () => {
  // The second argument is the number of decimals to keep.
  expect(sanitizeDecimalInput('12.5', 0)).toBe('12.')
})

// In binary, 1.005 and 2.675 lie just below their written values, so the field texts come out as
// `1.00` and `2.67`. `formatMoney` rounds the written decimals up to `1.01` and `2.68`, so a field
// and the display can differ by 0.01.
test.each([
  [12, '12.00', '12', '12.00'],
  [12.5, '12.50', '12.5', '12.50'],
  [100, '100.00', '100', '100.00'],
  [1.005, '1.00', '1', '1.01'],
  [2.675, '2.67', '2.67', '2.68'],
  [-1000.5, '-1000.50', '-1000.5', '-1,000.50'],
  [999_999_999.99, '999999999.99', '999999999.99', '999,999,999.99'],
])('%d is %s or %s in a field and %s on display', (value, fixed, trimmed, shown) => {
  expect(formatDecimalInput(value)).toBe(fixed)
  expect(formatDecimalInputTrimmed(value)).toBe(trimmed)
  expect(formatMoney(value)).toBe(shown)
})

test('trimming keeps integer zeros, and missing or non-finite values become 0', () => {
  // Only zeros after a decimal point may go; without one, trimming would turn `100` into `1`.
  expect(formatDecimalInputTrimmed(100, 0)).toBe('100')
  // The fallback is a bare `0`, without the two decimals that other values get.
  expect(formatDecimalInput(Number.NaN)).toBe('0')
  expect([undefined, null, Number.POSITIVE_INFINITY].map(parseDecimalInput)).toEqual([0, 0, 0])
})

// Whether a decimal is shown is settled before rounding: 9.96 keeps its decimal and becomes
// `10.0`, while 10.4 becomes `10`. A size of 0 is shown as `1 MB`.
test.each([
  [5.5, false, '5.5 GB'],
  [10.4, false, '10 GB'],
  [9.96, false, '10.0 GB'],
  [0, false, '1 MB'],
  [300 / 1024, true, '300 ميغابايت'],
])('%d GiB, right to left %s: %s', (size, isRightToLeft, text) =>
  expect(formatDiskSpace(size * 1024 ** 3, isRightToLeft)).toBe(text),
)
