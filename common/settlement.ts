import { fromCents, toCents } from './decimal.ts'
import { sumOf } from './sum-of.ts'

interface Tender {
  readonly method: string
  readonly amountCents: number
}

/** How a document's total was settled. The tender "credit" is no money: it names what stays on the account. */
export function settlementCents(totalCents: number, tenders: readonly Tender[]) {
  const receivedCents = sumOf(tenders, ({ method, amountCents }) => (method === 'credit' ? 0 : amountCents))
  return { receivedCents, onAccountCents: Math.max(0, totalCents - receivedCents) }
}

interface SettledDocument {
  readonly total: number
  readonly payments: readonly { readonly method: string; readonly amount: number }[]
}

/** The same in riyals, for a document as the screens receive it. */
export function settlementOf({ total, payments }: SettledDocument) {
  const tenders = payments.map(({ method, amount }) => ({ method, amountCents: toCents(amount) }))
  const { receivedCents, onAccountCents } = settlementCents(toCents(total), tenders)
  return { received: fromCents(receivedCents), onAccount: fromCents(onAccountCents) }
}
