import { getTableColumns } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { expect, test } from 'vitest'
import { requireSale } from '#main/sales/index.ts'
import { payments, saleLineItems, saleLineModifiers, sales } from '#main/sales/tables.ts'
import { returnGoods } from '#main/testing/test-sale.ts'
import { openTestCounter } from '../test-counter.ts'
import { DocumentAssembler } from './document-assembler.ts'

/** What no paper takes from a sale. Whoever adds a column prints it or names it here. */
const LEFT_OUT = {
  sale: [
    'seq',
    'platformOrderId',
    'status',
    'saleType',
    'cashierUserId',
    'shiftId',
    'customerId',
    'amountPaidCents',
    'notes',
    'suspendedLabel',
    'cancelledAt',
    'createdAt',
    'updatedAt',
  ],
  line: ['seq', 'id', 'saleId', 'taxCategory', 'taxExemptionCode', 'taxCents'],
  option: ['seq', 'id', 'saleLineItemId', 'optionId', 'unitPriceCents'],
  payment: ['seq', 'id', 'saleId', 'reference', 'createdAt'],
}
type Part = keyof typeof LEFT_OUT

const TABLES: Readonly<Record<Part, SQLiteTable>> = {
  sale: sales,
  line: saleLineItems,
  option: saleLineModifiers,
  payment: payments,
}

test('the paper takes every field of a sale that is not left out on purpose', async () => {
  const shop = await openTestCounter()
  const note = await returnGoods(shop, shop.sale, { [shop.tea]: 1 })
  const taken = new Set<unknown>()
  const watched = <Row extends object>(part: Part, row: Row): Row =>
    new Proxy(row, {
      get(_, field) {
        taken.add(`${part}.${String(field)}`)
        return Reflect.get(row, field)
      },
    })

  for (const track of ['retail', 'cafe'] as const)
    for (const { id } of [shop.sale, note]) {
      const sale = requireSale(shop.db, id)
      const option = {
        id: 'o',
        seq: 1,
        saleLineItemId: '',
        optionId: null,
        nameSnapshot: 'Mint',
        nameSnapshotAr: null,
        quantity: 1,
      }
      const modifiers = [watched('option', { ...option, unitPriceCents: 0 })]
      const record = {
        ...sale,
        lines: sale.lines.map(line => watched('line', { ...line, modifiers })),
        payments: sale.payments.map(payment => watched('payment', payment)),
      }
      const assembler = new DocumentAssembler(shop.db, () => track)
      assembler.buildDocument({ name: 'Shop' }, watched('sale', record), { format: 'a4', paperWidthMm: 80 })
    }

  const leftOut = Object.entries(TABLES).map(([part, table]) => [
    part,
    Object.keys(getTableColumns(table)).filter(field => !taken.has(`${part}.${field}`)),
  ])
  expect(Object.fromEntries(leftOut)).toEqual(LEFT_OUT)
})
