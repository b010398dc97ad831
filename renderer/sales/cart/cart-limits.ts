import { MAX_AMOUNT, toCents } from '#common/decimal.ts'
import { MAX_LINES_IN_SALE, MAX_UNITS_ON_LINE } from '#contract/sales.ts'
import type { Label } from '#renderer/ui/language.ts'
import { type RegisterCartLine, withLine } from './cart-line.ts'
import { totalsOf } from './cart-pricing.ts'

export const cartLimits = {
  quantity: { en: 'A line holds at most 10,000 units.', ar: 'الحد الأقصى للكمية في السطر 10,000.' },
  lines: {
    en: 'A sale holds at most 500 lines. Complete this one and start another.',
    ar: 'الحد الأقصى للفاتورة 500 سطر. أتمم هذه الفاتورة ثم ابدأ أخرى.',
  },
  amount: { en: 'A sale comes to at most 999,999,999.99.', ar: 'الحد الأقصى لمبلغ الفاتورة 999,999,999.99.' },
} satisfies Record<string, Label>

/**
 * Why a sale could not be completed with this new or changed line. Ask before changing the cart: the store
 * sets no limits, and amounts far beyond them can't be priced.
 */
export function limitPassedBy(line: RegisterCartLine, cart: readonly RegisterCartLine[]): Label | undefined {
  if (line.quantity > MAX_UNITS_ON_LINE) return cartLimits.quantity
  const lines = withLine(cart, line)
  if (lines.length > MAX_LINES_IN_SALE) return cartLimits.lines
  return totalsOf(lines, 0).subtotalCents > toCents(MAX_AMOUNT) ? cartLimits.amount : undefined
}
