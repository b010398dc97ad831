/*
 * Computes the VAT return of a period from account sums, leaving out the entries that settle VAT
 * or close a year. `vatReturn` reads three sets of figures in one call, and `vatOf` turns account
 * sums into the figures of the return. The VAT of documents from before the books is returned
 * apart and never added to the rest.
 */
import type { VatFigures, VatReturn } from '#contract/accounting-statements.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { readAccountingSettings } from '../journal/books.ts'
import {
  type AccountSums,
  netCredit,
  netDebit,
  sumsEnteredForBefore,
  sumsWithoutSettlements,
  withSystemKey,
} from './account-sums.ts'
import { beforeBooks } from './before-books.ts'
import { documentsVat } from './documents-vat.ts'

/** What the books say, and beside it the VAT of the days before they began. */
export async function vatReturn(db: Db, period: Period): Promise<VatReturn> {
  const { cutoverAt } = readAccountingSettings(db)
  const [sums, entered, [before]] = await db.readApart(
    sumsWithoutSettlements(db, period),
    sumsEnteredForBefore(db, period),
    documentsVat(beforeBooks(db, period)),
  )
  const figures = mustExist(before)
  // True when entries made in the books for the earlier days carry figures of their own, so those
  // days appear in both places.
  const isInBooksToo = hasFigures(vatOf(entered))
  return {
    ...vatOf(sums),
    beforeBooks:
      cutoverAt !== null && hasFigures(figures)
        ? { ...figures, booksBeganAt: cutoverAt, isInBooksToo }
        : undefined,
  }
}

export const hasFigures = (vat: VatFigures): boolean => Object.values(vat).some(cents => cents !== 0)

/** Sales without VAT count as taxable too: the books don't tell them apart. */
export function vatOf(sums: readonly AccountSums[]): VatFigures {
  const taxableSalesCents = netCredit(withSystemKey(sums, 'sales_revenue'))
  const salesReturnsCents = netDebit(withSystemKey(sums, 'sales_returns'))
  const outputVatCents = netCredit(withSystemKey(sums, 'vat_output'))
  // Input VAT above output VAT makes the net negative: 3000 - 4500 = -1500.
  const inputVatCents = netDebit(withSystemKey(sums, 'vat_input'))
  return {
    taxableSalesCents,
    salesReturnsCents,
    netTaxableSalesCents: taxableSalesCents - salesReturnsCents,
    outputVatCents,
    inputVatCents,
    netVatPayableCents: outputVatCents - inputVatCents,
  }
}
