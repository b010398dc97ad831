/*
 * Exercises the memory of one MissedSales instance over successive searches. Records are removed
 * behind the place it has reached, which shows whether a search went on from there or started
 * over.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { users } from '#main/access/tables.ts'
import { insertRow, mustExist } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { insertDevice, insertEInvoice } from '#main/testing/test-e-invoice.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { zatcaInvoices } from '../tables.ts'
import { MissedSales } from './missed-sales.ts'

const at = (hour: number) => `2027-03-01T${hour}:00:00.000Z`

test('the search reads a long history once, and again only when its terms or the clock have changed', async () => {
  const { db } = await openTestShop()
  const cashierUserId = mustExist(db.select().from(users).get()).id
  const deviceId = insertDevice(db)
  const amounts = { subtotalCents: 0, discountCents: 0, taxCents: 0, totalCents: 0 }
  const sale = {
    ...amounts,
    cashierUserId,
    status: 'completed',
    saleType: 'cash',
    completedAt: at(12),
  } as const
  // all at one moment, so that a slice must end between equal times
  for (let number = 0; number < 1200; number++) {
    db.transaction(tx => insertRow(tx, sales, { ...sale, id: `s${number}`, invoiceNumber: `${number}` }))
    if (![499, 500, 1199].includes(number)) insertEInvoice(db, { saleId: `s${number}`, deviceId })
  }
  const missedSales = new MissedSales(db)
  const find = (from: number, until: number, limit = 25) =>
    missedSales.find(
      { kinds: ['simplified'], from: at(from), until: at(until) },
      limit,
      new AbortController().signal,
    )
  const dropRecord = (saleId: string) =>
    db.transaction(tx => tx.delete(zatcaInvoices).where(eq(zatcaInvoices.saleId, saleId)).run())

  // With slices of 500, s499 ends the first and s500 begins the second, so a slice border that
  // skipped or repeated equal times would show here.
  expect(await find(12, 12, 2)).toEqual(['s499', 's500'])
  dropRecord('s7')
  // The start and kinds are unchanged, so the search goes on after s498 and does not see that s7
  // has lost its record.
  expect(await find(12, 13)).toEqual(['s499', 's500', 's1199'])
  // Another start is another scope, so everything is read again.
  expect(await find(10, 13, 1)).toEqual(['s7'])

  db.transaction(tx =>
    insertRow(tx, sales, { ...sale, id: 'early', invoiceNumber: 'E', completedAt: at(11) }),
  )
  // The place reached lies at 12 o'clock, past this end, so it is dropped and the search begins
  // anew.
  expect(await find(10, 11)).toEqual(['early'])
  expect(await find(10, 13, 2)).toEqual(['early', 's7'])
})
