/*
 * Finds out by experiment which columns of a sale's five tables have no effect on the printed
 * page. Each run sells tea, takes a return and prints both records; then it changes one column at
 * a time in a copy and prints again. The columns that leave both pages the same must be exactly
 * those in ON_EVERY_SHEET plus the sheet's own leftOut. So it fails for a new column that is
 * neither printed nor listed, and also for a listed one that begins to show.
 */
import { getTableColumns } from 'drizzle-orm'
import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { expect, test } from 'vitest'
import type { Direction } from '#common/label.ts'
import { requireSale, type SaleRecord } from '#main/sales/index.ts'
import { customers, payments, saleLineItems, saleLineModifiers, sales } from '#main/sales/tables.ts'
import { returnGoods } from '#main/testing/test-sale.ts'
import { BUYER_VAT_NUMBER, openTestCounter } from '../test-counter.ts'
import { DocumentAssembler } from './document-assembler.ts'

// What doesn't show on paper. Whoever adds a column prints it or names it here.

const ON_EVERY_SHEET = {
  sale: [
    ...['seq', 'id', 'platformOrderId', 'status', 'saleType', 'cashierUserId', 'shiftId', 'customerId'],
    ...['amountPaidCents', 'notes', 'suspendedLabel', 'templateLayout', 'cancelledAt', 'createdAt'],
    'updatedAt',
  ],
  line: ['seq', 'id', 'saleId', 'productId', 'taxCategory', 'taxExemptionCode', 'taxCents'],
  option: ['seq', 'id', 'saleLineItemId', 'optionId', 'unitPriceCents'],
  payment: ['seq', 'id', 'saleId', 'reference', 'createdAt'],
  customer: ['seq', 'id', 'creditLimitCents', 'balanceCents', 'isActive', 'createdAt', 'updatedAt'],
}
type Part = keyof typeof ON_EVERY_SHEET

const SHEETS = [
  {
    track: 'retail',
    format: 'thermal',
    leftOut: { sale: ['subtotalCents'], line: ['productSku'], customer: ['phone'] },
  },
  {
    track: 'retail',
    format: 'a4',
    leftOut: { sale: ['subtotalCents', 'discountCents'], customer: ['phone'] },
  },
  // its A4 page is the same sheet
  { track: 'cafe', format: 'thermal', leftOut: { line: ['productSku'], payment: ['method'] } },
] as const satisfies { leftOut: Partial<Record<Part, readonly string[]>>; [field: string]: unknown }[]

/**
 * Generic, so that one change function fits the rows of all five tables.
 */
type Change = <Row extends object>(row: Row) => Row

/** The rows of each table, where a sale's record holds them. */
const PARTS: Readonly<Record<Part, [SQLiteTable, (sale: SaleRecord, change: Change) => SaleRecord]>> = {
  sale: [sales, (sale, change) => change(sale)],
  line: [saleLineItems, (sale, change) => ({ ...sale, lines: sale.lines.map(change) })],
  option: [
    saleLineModifiers,
    (sale, change) => ({
      ...sale,
      lines: sale.lines.map(line => ({ ...line, modifiers: line.modifiers.map(change) })),
    }),
  ],
  payment: [payments, (sale, change) => ({ ...sale, payments: sale.payments.map(change) })],
  customer: [customers, (sale, change) => ({ ...sale, customer: sale.customer && change(sale.customer) })],
}

function otherValue(value: unknown, dataType: string): unknown {
  // Another valid number is needed: with a 7 added, a standard invoice would be refused and not
  // printed.
  if (value === BUYER_VAT_NUMBER) return '311111111111113'
  if (dataType === 'boolean') return !value
  // In cents, 100 is a whole unit, and in basis points a whole percent, so rounding can't hide the
  // change. Null counts as 0 and becomes 100.
  if (dataType === 'number') return Number(value) + 100
  // A time has to stay one that can be parsed. Other texts get a 7 at the end, and null becomes
  // "7".
  return typeof value === 'string' && value.endsWith('Z') ? '2020-02-02T02:02:02.000Z' : `${value ?? ''}7`
}

test.each(SHEETS)('a $track shop shows every other field on its $format paper', async sheet => {
  const shop = await openTestCounter()
  const buyer = { vatNumber: BUYER_VAT_NUMBER, crNumber: '1010', street: 'King Road', city: 'Jeddah' }
  const { id: customerId } = await shop.request('customers:create', { name: 'Noor', ...buyer })
  const sale = await shop.sellTea({ customerId })
  // The original sale and the reason are printed only for a record that isn't a plain sale, so a
  // return is needed to see them.
  const note = await returnGoods(shop, sale, { [shop.tea]: 1 })
  // Put into each line below: with an empty modifiers list no change could reach a row, and every
  // option column would seem unprinted.
  const option = { id: 'o', seq: 1, saleLineItemId: '', optionId: null, quantity: 1, unitPriceCents: 0 }
  const modifiers = [{ ...option, nameSnapshot: 'Mint', nameSnapshotAr: 'نعناع' }]

  const assembler = new DocumentAssembler(shop.db, () => sheet.track)
  const print = (record: SaleRecord, direction: Direction) =>
    assembler.buildDocument({ name: 'Shop' }, record, { format: sheet.format, paperWidthMm: 80, direction })
  // The two directions differ so that both the plain and the Arabic names get onto paper.
  const papers = (
    [
      [sale, 'ltr'],
      [note, 'rtl'],
    ] as const
  ).map(([{ id }, direction]) => {
    const stored = requireSale(shop.db, id)
    const record = { ...stored, lines: stored.lines.map(line => ({ ...line, modifiers })) }
    return { record, direction, page: print(record, direction) }
  })

  const leftOut: Partial<Record<Part, readonly string[]>> = sheet.leftOut
  for (const [part, [table, withChanged]] of Object.entries(PARTS) as [Part, (typeof PARTS)[Part]][]) {
    const unseen = Object.entries(getTableColumns(table)).filter(([field, { dataType }]) => {
      const change: Change = row => ({ ...row, [field]: otherValue(Reflect.get(row, field), dataType) })
      // One page that differs is enough for the column to count as printed.
      return papers.every(
        ({ record, direction, page }) => print(withChanged(record, change), direction) === page,
      )
    })
    const expected = [...ON_EVERY_SHEET[part], ...(leftOut[part] ?? [])]
    expect(unseen.map(([field]) => field).sort(), part).toEqual(expected.sort())
  }
})
