import type { Label } from '../label.ts'
import type { DocumentSale } from './document-input.ts'
import { receipts } from './labels.ts'

export const settlementTexts = {
  onAccount: { en: 'On account', ar: 'على الحساب' },
  handedBack: { en: 'Handed back', ar: 'أُعيد للعميل' },
  takenOff: { en: 'Taken off the account', ar: 'خُصم من الحساب' },
}

export interface SettledAmount {
  readonly label: Label
  readonly amount: number | null | undefined
}

/** How a document's total was settled: with money, and with the customer's account. */
export function settledAmounts({
  docKind,
  amountPaid,
  onAccount = 0,
  change,
}: Pick<DocumentSale, 'docKind' | 'amountPaid' | 'onAccount' | 'change'>): {
  money: SettledAmount[]
  account: SettledAmount[]
} {
  const isReturn = docKind === 'return'
  const account =
    onAccount > 0
      ? [{ label: isReturn ? settlementTexts.takenOff : settlementTexts.onAccount, amount: onAccount }]
      : []
  if (isReturn)
    return { money: amountPaid ? [{ label: settlementTexts.handedBack, amount: amountPaid }] : [], account }
  const paid = { label: receipts.paid, amount: amountPaid }
  // the Arabic word for change also means what is left to pay, so it never stands beside a debt
  return { money: onAccount > 0 ? [paid] : [paid, { label: receipts.change, amount: change }], account }
}
