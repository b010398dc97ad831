/*
 * Pins down how documents are numbered: one running counter across kinds, with a prefix that
 * depends on the kind.
 */
import { expect, test } from 'vitest'
import type { SaleKind } from '#contract/sale-record.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { nextInvoiceNumber } from './invoice-number.ts'

test("all kinds share one counter, and only sales take the shop's prefix", async () => {
  const { db, request } = await openTestShop()
  const numbersOf = (...kinds: SaleKind[]) =>
    db.transaction(tx => kinds.map(kind => nextInvoiceNumber(tx, kind)))
  // Without a stored row the counter starts at 1.
  db.execute('DELETE FROM "InvoiceSequence"')
  expect(numbersOf('sale', 'return', 'sale')).toEqual(['INV-000001', 'INV-RET-000002', 'INV-000003'])

  // The prefix is given in lower case and expected in upper case.
  await request('settings:update-invoice', { salePrefix: 'shop', purchasePrefix: 'PUR' })
  expect(numbersOf('debit', 'return', 'sale')).toEqual(['INV-DN-000004', 'INV-RET-000005', 'SHOP-000006'])

  // Six digits are a minimum width: the number after 999999 grows to seven digits and is not cut.
  db.execute('UPDATE "InvoiceSequence" SET "nextNumber" = 999999')
  expect(numbersOf('sale', 'sale')).toEqual(['SHOP-999999', 'SHOP-1000000'])
})
