import { insertRow, newId } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { type zatcaInvoices, zatcaSubmissions } from '../tables.ts'

type RecordFields = Partial<typeof zatcaInvoices.$inferInsert> & {
  readonly sale?: Partial<typeof sales.$inferInsert>
}
type AnswerFields = Partial<typeof zatcaSubmissions.$inferInsert>

/** A moment of 1 March 2027. */
export const minute = (minutes: number): string => new Date(Date.UTC(2027, 2, 1, 9, minutes)).toISOString()

/** A shop into which e-invoices and answers are put as they would be stored. Nothing is signed or sent. */
export async function openShopOfRecords(options: TestShopOptions = {}) {
  const shop = await openTestShop(options)
  const { db } = shop
  const owner = await shop.signIn('owner')
  const deviceId = insertDevice(db)
  let count = 0

  /** An accepted e-invoice of 11.50, a minute after the one before, unless the fields say otherwise. */
  function addRecord(invoiceNumber: string | null, { sale, ...fields }: RecordFields = {}) {
    count++
    const record = {
      id: newId(),
      saleId: newId(),
      uuid: newId(),
      icv: count,
      issuedAt: minute(count),
      ...fields,
    }
    const amounts = { subtotalCents: 1150, discountCents: 0, taxCents: 150, totalCents: 1150 }
    const completed = { status: 'completed', saleType: 'cash', completedAt: record.issuedAt } as const
    const names = { id: record.saleId, invoiceNumber, cashierUserId: owner.id }
    db.transaction(tx => insertRow(tx, sales, { ...amounts, ...completed, ...names, ...sale }))
    insertEInvoice(db, { deviceId, ...record })
    return record
  }

  /** An accepting first answer, unless the fields say otherwise. The record's status stays as it is. */
  function addAnswer(
    record: { readonly id: string },
    body: string | object,
    fields: AnswerFields = {},
  ): void {
    const responseBody = typeof body === 'string' ? body : JSON.stringify(body)
    const answer = { zatcaInvoiceId: record.id, attemptNumber: 1, outcome: 'accepted', responseBody } as const
    db.transaction(tx => insertRow(tx, zatcaSubmissions, { ...answer, ...fields }))
  }

  return { ...shop, addRecord, addAnswer }
}
