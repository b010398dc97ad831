import { desc, eq } from 'drizzle-orm'
import { type MissingSales, missingSalesSchema } from '#contract/missing-sales.ts'
import { recordChange } from '#main/access/index.ts'
import { markRestored } from '#main/restaurant/index.ts'
import { type Reader, recordDiagnostic, SettingsRepository, type Tx } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { givenNumbers, goOnAbove, noteRestored } from '#main/settings/index.ts'

const NOTICE = 'sales.missing'

interface LastGiven {
  readonly invoice: number
  /** Absent where nobody knows it. */
  readonly purchase?: number
}

/** Goes on above the last numbers of a shop that has lost sales, and leaves a notice for its owner. */
export function settleLoss(tx: Tx, { invoice, purchase }: LastGiven, isCertain: boolean): void {
  const unread = findNotice(tx)
  const since = unread ? unread.since : (newestSale(tx)?.completedAt ?? null)
  goOnAbove(tx, invoice, purchase)
  const lastInvoice = givenNumbers(tx).lastInvoice.text
  const notice = { since, lastInvoice, isCertain: isCertain || unread?.isCertain === true }
  new SettingsRepository(tx).set(tx, NOTICE, JSON.stringify(notice))
  // its orders are as old
  noteRestored(tx)
  markRestored(tx)
  recordChange(tx, { actor: null, action: 'sales.missing', entity: 'Sale', newValue: notice })
  recordDiagnostic(
    'warn',
    'missing-sales',
    `The newest entries are missing, since ${since ?? 'the beginning'}. Invoices go on above ${lastInvoice}`,
  )
}

export function findNotice(db: Reader): MissingSales | null {
  const stored = new SettingsRepository(db).get(NOTICE)
  return stored ? missingSalesSchema.parse(JSON.parse(stored)) : null
}

export const removeNotice = (tx: Tx): void => new SettingsRepository(tx).set(tx, NOTICE, '')

/** How many invoice numbers were given after that of the newest sale that is still there. */
export function countNumbersWithoutSale(db: Reader): number {
  const newest = /\d+$/.exec(newestSale(db)?.invoiceNumber ?? '')?.[0] ?? 0
  return givenNumbers(db).lastInvoice.number - Number(newest)
}

export const newestSale = (db: Reader) =>
  db
    .select({ invoiceNumber: sales.invoiceNumber, completedAt: sales.completedAt })
    .from(sales)
    .where(eq(sales.status, 'completed'))
    .orderBy(desc(sales.completedAt), desc(sales.seq))
    .limit(1)
    .get()
