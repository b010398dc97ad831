/*
 * Checks the two sheets cell by cell, and the page reader against a list that grows while it is
 * read. The sheets are built from one sample item and one movement.
 */
import { expect, test } from 'vitest'
import type { SafeInventoryMovementSummary, SafeStockItemSummary } from '#contract/inventory.ts'
import { movementsExport, readAllPages, stockExport } from './inventory-export.ts'

/**
 * Noon in local time, so that the day stays the first of March in whatever time zone the test
 * runs. Months count from 0, hence the 2.
 */
const NOON = new Date(2027, 2, 1, 12).toISOString()

const itemOf = (fields: Partial<SafeStockItemSummary>): SafeStockItemSummary => ({
  productId: 'tea',
  sku: 'T1',
  name: 'Tea',
  category: null,
  unit: { id: 'piece', symbol: 'pc' },
  quantityOnHand: 4,
  minStock: 5,
  maxStock: null,
  purchasePrice: 2.5,
  valuation: 0.1,
  trackExpiry: true,
  damagedQuantity: 0,
  expiredQuantity: 0,
  expiringSoonQuantity: 3,
  nearestExpiry: NOON,
  status: 'low',
  ...fields,
})

// As plain floating-point numbers 0.1 + 0.2 gives 0.30000000000000004, so the first case fails
// unless the sum is made in cents. In the second, one unknown valuation leaves the total blank.
test.each([
  [0.2, 0.3],
  [null, null],
])('the stock sheet sums valuations of 0.1 and %s to %s', (valuation, total) => {
  const { subtitle, sections } = stockExport([itemOf({}), itemOf({ valuation })], 'low', 'ltr')
  expect(subtitle).toBe('low')
  expect(sections[0]?.rows[0]).toEqual(['T1', 'Tea', 4, 5, 2.5, 0.1, '01/03/2027', 3, null, null, 'low'])
  expect(sections[0]?.footer).toEqual([null, 'Total', 8, null, null, total, null, null, null, null, null])
})

// The second case has a type without an Arabic name, which must come through unchanged.
test.each([
  ['rtl', 'expiry', 'إتلاف'],
  ['rtl', 'transfer', 'transfer'],
  ['ltr', 'expiry', 'expiry'],
] as const)('the movements sheet, %s, names the type %s "%s"', (direction, type, name) => {
  const movement: SafeInventoryMovementSummary = {
    id: 'm1',
    productId: 'tea',
    productSku: 'T1',
    productName: 'Tea',
    type,
    quantityDelta: -2,
    referenceType: null,
    referenceId: null,
    notes: null,
    unitCost: null,
    condition: null,
    expiresAt: null,
    actor: { id: 'u1', displayName: 'Huda' },
    createdAt: NOON,
  }
  expect(movementsExport([movement], direction).sections[0]?.rows).toEqual([
    ['01/03/2027, 12:00:00', name, 'Tea', -2, null, 'Huda', null],
  ])
})

test.each([
  [0, 0, 0, false],
  [250, 7, 250, false],
  [50_000, 0, 50_000, false],
  [60_000, 7, 50_000, true],
])(
  'of %i rows, with %i new ones in front after each page, %i are read',
  async (count, added, read, isCut) => {
    // Rows are added before each page is cut, the first included, so starting lower makes the
    // first page see exactly `count` rows. With 250 and 7, the pages hold 250–151, 157–58 and
    // 64–1: the overlaps must vanish and 250 rows remain.
    let total = count - added
    async function newestFirst({ page, pageSize }: { page: number; pageSize: number }) {
      total += added
      const first = total - (page - 1) * pageSize
      return { items: Array.from({ length: Math.min(pageSize, first) }, (_, index) => first - index), total }
    }
    const { rows, isCutShort } = await readAllPages(newestFirst, String)
    expect([rows.length, rows.every((row, index) => row === count - index), isCutShort]).toEqual([
      read,
      true,
      isCut,
    ])
  },
)
