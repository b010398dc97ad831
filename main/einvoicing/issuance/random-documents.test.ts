// The long run: SHOPS=200 npx vitest run random-documents --testTimeout=0
import { expect, test } from 'vitest'
import { fromCents, toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { VAT_CATEGORIES, VAT_EXEMPTION_REASONS } from '#common/vat-exemptions.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { updateRow } from '#main/runtime/index.ts'
import { ONLY_ROW, systemSettings } from '#main/settings/tables.ts'
import { ReferenceXml } from '#main/testing/gateway/reference-xml.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { pick, type Random, randomNumbers } from '#main/testing/random-numbers.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { returnGoods, sell, type TestLine, writeDebitNote } from '#main/testing/test-sale.ts'
import { zatcaSubmissions } from '../tables.ts'
import { countTo, statuses } from './test-till.ts'

type Shop = Awaited<ReturnType<typeof openOnboardedShop>>

const SHOPS = Number(process.env.SHOPS ?? 2)
const SALES_IN_SHOP = 20
/**
 * Texts that are hard on XML building: markup and closing tags, replacement patterns such as "$&",
 * control codes, a lone surrogate, mixed line ends and words that look like template markers.
 */
const WORDS = [
  'شاي بالنعناع',
  '\u202eقهوة ١٢٣',
  'Tea & "Milk"',
  "<b>'&amp;'</b>",
  ']]><!--',
  '</cbc:Name><cbc:ID>QR</cbc:ID>',
  '</ext:UBLExtensions>',
  'SET_QR_CODE_DATA',
  'SET_UBL_EXTENSIONS_STRING',
  "$& $1 $` $'",
  '\x02',
  '\x00\x1d\x7f\x85',
  '\uffff\ufeff\u2028.',
  '\ud83d',
  '🍵',
  'a\r\nb\rc\td',
]

/**
 * random(most) stays below most, so this makes from one to most items.
 */
const some = <Item>(random: Random, most: number, make: () => Item): Item[] =>
  Array.from({ length: 1 + random(most) }, make)
const text = (random: Random): string =>
  some(random, 3, () => pick(random, WORDS)).join(pick(random, ['', '  ']))
/** Mostly a few halalas or riyals, where rounding weighs most. */
const money = (random: Random): number => fromCents(random(pick(random, [10, 1000, 1000, 10_000_000])))

test.each(countTo(SHOPS))('the gateway accepts every random document of shop %i', async seed => {
  // The seed depends on the shop's number alone, so a shop that fails can be run again with the
  // same draws.
  const random = randomNumbers(seed * 7919)
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  const goods = await stockShop(shop, random)
  const documents: SafeSaleSummary[] = []
  for (let sold = 0; sold < SALES_IN_SHOP; sold++) {
    const sale = await randomSale(shop, random, goods)
    // A sale is listed before its notes, which are written before the next sale.
    documents.push(sale, ...(await randomNotes(shop, random, sale)))
  }

  // Sending goes on after the sales have returned, so this waits until as many records as
  // documents have left "submitted".
  await expect
    .poll(() => statuses(shop.db).filter(status => status !== 'submitted'))
    .toHaveLength(documents.length)
  const attempts = shop.db.select().from(zatcaSubmissions).all()
  // Stricter than acceptance: an attempt with any other answer than 200 is listed, even if a later
  // one succeeded.
  expect(attempts.filter(({ responseStatus }) => responseStatus !== '200')).toEqual([])
  expect(chainAt(gateway)).toEqual(countTo(documents.length))
  const accepted = new Map(gateway.invoices('production').map(({ id, xml }) => [id, amountsIn(xml)]))
  // A document that the gateway lacks gives undefined here and fails the comparison.
  expect(documents.map(({ invoiceNumber }) => accepted.get(invoiceNumber ?? ''))).toEqual(
    documents.map(({ total, tax, lines }) => ({ total, tax, lines: lines.length })),
  )
})

async function stockShop(shop: Shop, random: Random) {
  // In basis points, so 1234 is a rate of 12.34 percent, which makes for awkward rounding.
  const defaultTaxRateBps = pick(random, [1500, 1500, 500, 1234])
  shop.db.transaction(tx => updateRow(tx, systemSettings, ONLY_ROW, { defaultTaxRateBps }))
  await shop.request('printing:update-company', { name: 'متجر', legalName: text(random) })
  const productIds: string[] = []
  // Each category gets a product, and S gets two more so that taxed goods are drawn more often.
  for (const taxCategory of ['S', 'S', ...VAT_CATEGORIES] as const) {
    // The stock outlasts the largest draw: 20 sales of 25 lines with 1000 units each take 500,000.
    const product = { name: text(random), sellingPrice: money(random), initialStock: 1_000_000 }
    productIds.push(await createProduct(shop, { ...product, taxCategory }))
  }
  const { options } = await shop.request('modifiers:save-group', {
    name: 'Extras',
    options: countTo(3).map(number => ({ name: `Extra ${number}`, price: fromCents(random(500)) })),
  })
  const buyer = { name: text(random), street: text(random), crNumber: pick(random, ['', '10-10', '١٢٣']) }
  const customer = await shop.request('customers:create', { ...buyer, vatNumber: '300000000000003' })
  return { productIds, optionIds: options.map(({ id }) => id), customerId: customer.id }
}

function randomSale(shop: Shop, random: Random, goods: Awaited<ReturnType<typeof stockShop>>) {
  // Keeps the fields one time in three. Nested, as for the exemption below, it keeps them one time
  // in nine.
  const sometimes = <Fields>(fields: Fields) => (random(3) === 0 ? fields : {})
  const line = (): TestLine => {
    const { category, code } = pick(random, VAT_EXEMPTION_REASONS)
    return {
      productId: pick(random, goods.productIds),
      quantity: 1 + random(pick(random, [3, 9, 1000])),
      ...sometimes({ unitPrice: money(random) }),
      ...sometimes({ discount: money(random) }),
      ...sometimes({ modifiers: [{ optionId: pick(random, goods.optionIds), quantity: 1 + random(3) }] }),
      ...sometimes(sometimes({ taxCategory: category, taxExemptionCode: code })),
    }
  }
  // The payments are fixed and very large, because the total of the drawn lines is not known here.
  return sell(shop, some(random, pick(random, [3, 25]), line), {
    payments: countTo(3).map(() => ({ method: 'cash', amount: 900_000_000 })),
    ...sometimes({ saleDiscount: money(random) }),
    ...sometimes({ customerId: goods.customerId }),
  })
}

/** Returns in up to three parts, and sometimes a debit note. */
async function randomNotes(shop: Shop, random: Random, sale: SafeSaleSummary): Promise<SafeSaleSummary[]> {
  // Returns are counted by product, and one product may stand on several lines, so their
  // quantities are added up first.
  const left = [...Map.groupBy(sale.lines, line => line.productId)].map(([productId, lines]) => ({
    productId,
    units: sumOf(lines, line => line.quantity),
  }))
  const notes: SafeSaleSummary[] = []
  for (let parts = random(4); parts > 0; parts--) {
    const quantities: Record<string, number> = {}
    for (const product of left) {
      // About half the time all that is left goes back, otherwise any number from none to all.
      const units = pick(random, [product.units, random(product.units + 1)])
      if (units > 0) quantities[product.productId] = units
      // What went back is taken off, so the parts together never exceed the sale: of 5 units, a
      // return of 3 leaves at most 2 for the next.
      product.units -= units
    }
    // Once everything is back, or when only zeros were drawn, there is nothing to write a return
    // for.
    if (Object.keys(quantities).length > 0)
      notes.push(await returnGoods(shop, sale, quantities, { reason: text(random) }))
  }
  if (random(4) === 0) {
    // money can give 0, so one halala is added to keep the debit note above zero.
    const amounts = { [pick(random, left).productId]: fromCents(toCents(money(random)) + 1) }
    notes.push(await writeDebitNote(shop, sale, amounts, { reason: text(random) }))
  }
  return notes
}

/**
 * Reads the amounts back from the XML that the gateway received, so they are checked against the
 * sale and not against the mapped invoice. Of the tax totals it takes the second.
 */
function amountsIn(xml: string) {
  using document = new ReferenceXml(Buffer.from(xml))
  return {
    total: Number(document.text('/*/cac:LegalMonetaryTotal/cbc:PayableAmount')),
    tax: Number(document.text('/*/cac:TaxTotal[2]/cbc:TaxAmount')),
    lines: document.texts('/*/cac:InvoiceLine/cbc:ID').length,
  }
}
