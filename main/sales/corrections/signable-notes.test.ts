/*
 * Checks that the notes written against a sale hold up as e-invoices and that its returns undo it
 * exactly. Both tests sell one product in several lines and give it back by product id alone, so
 * the register has to choose which sold line a returned unit comes from. The first pins down that
 * choice; the second runs lines through `validateInvoice` and compares sums per VAT treatment.
 */
import { expect, test } from 'vitest'
import { toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { SafeSaleSummary, SaleLineSummary } from '#contract/sale-record.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { validateInvoice } from '#main/einvoice/index.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { returnGoods, sell, type TestLine, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestRegister } from '../test-register.ts'

/**
 * Carts are written before a register exists, so the product id is filled in once the shop is
 * open.
 */
type Cart = Omit<TestLine, 'productId'>[]

const EXPORTED = { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' } as const
const MEDICINE = { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-35' } as const

/** What the e-invoice library objects to in a document's lines. */
function lineErrors(document: SafeSaleSummary): string[] {
  // Restates each line as one unit at its net total, so quantity times price agrees whatever the
  // discount. A total of 11.5 with 1.5 tax gives (1150 - 150) / 100 = 10.
  const lines = document.lines.map(({ lineTotal, tax, taxCategory, taxRate }) => {
    const net = (toCents(lineTotal) - toCents(tax)) / 100
    const vat = { vatCategory: taxCategory, vatPercent: taxRate, vatAmount: tax }
    return { id: '1', name: 'Tea', unitCode: 'PCE', quantity: 1, unitPrice: net, lineTotal: net, ...vat }
  })
  return validateInvoice(testInvoice({ lines })).filter(error => error.startsWith('Line'))
}

/** Units, total and VAT under each VAT treatment. */
const byTreatment = (lines: SaleLineSummary[]) =>
  new Map(
    [...Map.groupBy(lines, line => `${line.taxCategory} ${line.taxExemptionCode}`)].map(
      ([treatment, lines]) => [
        treatment,
        (['quantity', 'lineTotal', 'tax'] as const).map(field => sumOf(lines, line => toCents(line[field]))),
      ],
    ),
  )

test('a product sold with and without VAT goes back in the order sold, each unit under its own category', async () => {
  const shop = await openTestRegister()
  const { tea: productId } = shop
  const sale = await sell(shop, [
    { productId, quantity: 2, unitPrice: 10, ...EXPORTED },
    { productId, quantity: 2 },
  ])
  const exported = { ...EXPORTED, quantity: 1, taxRate: 0, tax: 0, lineTotal: 10 }
  const taxed = { taxCategory: 'S', quantity: 1, taxRate: 15, tax: 1.5, lineTotal: 11.5 }
  // The three returns take 1, 2 and 1 of the four units. The second crosses from the exported line
  // into the taxed one: 10 + 11.5 = 21.5.
  expect(await returnGoods(shop, sale, { [productId]: 1 })).toMatchObject({ lines: [exported] })
  expect(await returnGoods(shop, sale, { [productId]: 2 })).toMatchObject({
    total: 21.5,
    lines: [exported, taxed],
  })
  expect(await returnGoods(shop, sale, { [productId]: 1 })).toMatchObject({ lines: [taxed] })
  expect(balanceOf(shop.db, productId)).toBe(10)
})

test.each<[name: string, cart: Cart, returns: number[]]>([
  ['two exemption codes', [EXPORTED, { quantity: 2 }, MEDICINE, EXPORTED], [1, 3, 1]],
  ['lines whose VAT was rounded down each time', Array(5).fill({ unitPrice: 10 }), [2, 3]],
  [
    'a share of the VAT that misses the rate',
    [{ quantity: 7, unitPrice: 5, discount: 1.13 }],
    Array(7).fill(1),
  ],
])('notes can be signed, and the returns add up to the sale: %s', async (_, cart, returns) => {
  const shop = await openTestRegister()
  const { tea: productId } = shop
  const sale = await sell(
    shop,
    cart.map(line => ({ ...line, productId })),
  )
  const notes: SafeSaleSummary[] = []
  // One at a time, because what a return may take depends on the returns before it.
  for (const quantity of returns) notes.push(await returnGoods(shop, sale, { [productId]: quantity }))
  const debitNote = await writeDebitNote(shop, sale, { [productId]: 10 })
  expect([sale, ...notes, debitNote].flatMap(lineErrors)).toEqual([])
  // The debit note stays out of this sum, as it charges more and takes nothing back.
  expect(byTreatment(notes.flatMap(note => note.lines))).toEqual(byTreatment(sale.lines))
})
