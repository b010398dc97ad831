import { calculateChange } from '#common/cart-totals.ts'
import { fromCents, MAX_AMOUNT, toCents } from '#common/decimal.ts'
import type { SaleType } from '#contract/sale-record.ts'
import type { PaymentInput } from '#contract/sales.ts'

export type TenderMethod = 'cash' | 'card'

/** What the cashier has entered, in riyals. */
interface Tendered {
  readonly total: number
  readonly saleType: SaleType
  readonly method: TenderMethod
  readonly received: number
}

type PaymentProblem = 'nothingDue' | 'cashTooLarge' | 'insufficientPayment' | 'aboveTotal' | 'nothingByCard'

export type EnteredPayment =
  | { readonly problem: PaymentProblem }
  | { readonly payments: PaymentInput[]; readonly change: number; readonly onAccount: number }

/** More than this is a slip of the finger, or a barcode. */
const maxBelievableCashCents = (totalCents: number): number =>
  Math.min(Math.max(20 * totalCents, totalCents + 100_000), toCents(MAX_AMOUNT))

/** What stands in the amount's place at first: a sale on account needs no payment, but a card is charged something. */
export const proposedAmount = ({ total, saleType, method }: Omit<Tendered, 'received'>): number =>
  saleType === 'credit' && method === 'cash' ? 0 : total

/** The payments of a sale, or why the entry can't settle it. */
export function enteredPayment({ total, saleType, method, received }: Tendered): EnteredPayment {
  const totalCents = toCents(total)
  if (totalCents <= 0) return { problem: 'nothingDue' }
  // beyond the largest amount, a number may have no exact cents
  const receivedCents = received > MAX_AMOUNT ? Number.POSITIVE_INFINITY : toCents(received)
  const tender = (amount: number): PaymentInput =>
    method === 'card' ? { method, amount, reference: null } : { method, amount }

  if (saleType === 'credit') {
    if (receivedCents > totalCents) return { problem: 'aboveTotal' }
    // the terminal has charged something
    if (method === 'card' && receivedCents === 0) return { problem: 'nothingByCard' }
    const onAccount = fromCents(totalCents - receivedCents)
    const payments: PaymentInput[] = [tender(received), { method: 'credit', amount: onAccount }]
    return { payments: payments.filter(({ amount }) => amount > 0), change: 0, onAccount }
  }
  if (method === 'card') return { payments: [tender(total)], change: 0, onAccount: 0 }
  if (receivedCents > maxBelievableCashCents(totalCents)) return { problem: 'cashTooLarge' }
  if (receivedCents < totalCents) return { problem: 'insufficientPayment' }
  const change = fromCents(calculateChange(totalCents, receivedCents))
  return { payments: [tender(received)], change, onAccount: 0 }
}
