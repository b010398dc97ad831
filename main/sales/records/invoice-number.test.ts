import { expect, test } from 'vitest'
import type { SaleKind } from '#contract/sale-record.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { nextInvoiceNumber } from './invoice-number.ts'
import { writeNumberedDocument } from './numbered-document.ts'

test("all kinds share one counter, and only sales take the shop's prefix", async () => {
  const { db, request } = await openTestShop()
  const numbersOf = (...kinds: SaleKind[]) =>
    db.transaction(tx => kinds.map(kind => nextInvoiceNumber(tx, kind)))
  db.execute('DELETE FROM "InvoiceSequence"')
  expect(numbersOf('sale', 'return', 'sale')).toEqual(['INV-000001', 'INV-RET-000002', 'INV-000003'])

  await request('settings:update-invoice', { salePrefix: 'shop', purchasePrefix: 'PUR' })
  expect(numbersOf('debit', 'return', 'sale')).toEqual(['INV-DN-000004', 'INV-RET-000005', 'SHOP-000006'])

  db.execute('UPDATE "InvoiceSequence" SET "nextNumber" = 999999')
  expect(numbersOf('sale', 'sale')).toEqual(['SHOP-999999', 'SHOP-1000000'])
})

test('a document is checked again after its number is taken', async () => {
  const { db } = await openTestShop()
  let checks = 0
  const write = () =>
    writeNumberedDocument(db, {
      kind: 'sale',
      check() {
        if (++checks === 2) throw new Error('The shift has ended')
      },
      write: () => expect.unreachable(),
    })
  expect(write).toThrow('The shift has ended')
})
