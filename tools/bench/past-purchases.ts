/*
 * Fills a shop with purchases in two stages. `buyForAYear` puts a helper into the page and calls
 * it in batches, so that these documents go through the desktop API. `addEarlierYears` then opens
 * the database file itself and multiplies the rows with SQL. It copies whatever the tables hold at
 * that moment, so it has to run second, and running it twice would copy the copies.
 */
import { DatabaseSync } from 'node:sqlite'
import type { Page } from '../window/page.ts'

/** The largest report: as many documents and lines as it takes. */
export const BOUGHT = { documents: 5000, linesEach: 10 }
const EARLIER_YEARS = 9

/** Buys through the real channels. Every other purchase is partly paid, and every tenth document is a return. */
export async function buyForAYear(page: Page): Promise<void> {
  // Has to finish first: it creates the suppliers and leaves `buyHundred` on the page's global
  // object, where the calls below find it.
  await page.evaluate(`(${openInPage})(${BOUGHT.linesEach})`)
  // A batch is 100 documents whatever the total, so `BOUGHT.documents` must stay a multiple of
  // 100.
  for (let from = 0; from < BOUGHT.documents; from += 100) await page.evaluate(`buyHundred(${from})`)
}

/** Copies the year's purchases and returns of both kinds, without their lines, into each of the years before it. */
export function addEarlierYears(file: string): void {
  using connection = new DatabaseSync(file)
  connection.exec('PRAGMA synchronous = OFF')
  // With "years" at 3 the modifier reads '-3 years', so a time in 2025 moves to the same day of
  // 2022.
  const shifted = (time: string) => `strftime('%Y-%m-%dT%H:%M:%fZ', "${time}", -"years" || ' years')`
  // Columns missing here are copied as they are. An invoice number gets its year as a suffix, -1
  // to -9, which keeps the nine copies apart.
  const changed: Record<string, string> = {
    id: 'lower(hex(randomblob(16)))',
    invoiceNumber: `"invoiceNumber" || '-' || "years"`,
    completedAt: shifted('completedAt'),
    createdAt: shifted('createdAt'),
  }
  for (const [table, condition] of Object.entries({ Purchase: 'TRUE', Sale: `"kind" = 'return'` })) {
    // `seq` is left out so that a copy doesn't repeat the number of its source row.
    const columns = connection
      .prepare(`SELECT "name" FROM pragma_table_info(?) WHERE "name" <> 'seq'`)
      .all(table)
      .map(({ name }) => String(name))
    // The join has no condition, so each chosen row is paired with each of the nine years.
    connection.exec(`
      WITH "Past"("years") AS (SELECT 1 UNION ALL SELECT "years" + 1 FROM "Past" WHERE "years" < ${EARLIER_YEARS})
      INSERT INTO "${table}" (${columns.map(name => `"${name}"`)})
      SELECT ${columns.map(name => changed[name] ?? `"${name}"`)} FROM "Past", "${table}" WHERE ${condition}`)
  }
}

/** Serialized and run in the page, so it must not use outer variables. */
async function openInPage(linesEach: number): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { products, purchases, suppliers } = desktopApi
  const productIds: string[] = []
  for (let page = 1; page <= 20; page++)
    productIds.push(...(await products.list({ page, pageSize: 100 })).items.map(({ id }) => id))
  const supplierIds: string[] = []
  for (let index = 0; index < 200; index++) {
    const profile = {
      legalName: `شركة التوريدات الغذائية المحدودة ${index}`,
      contactName: 'ماجد القحطاني',
      city: 'الرياض',
      district: 'السلي',
      street: 'طريق الخرج',
      paymentTerms: 'تحويل',
      dueDays: 30,
    }
    supplierIds.push((await suppliers.create({ name: `مورد ${index}`, phone: '0554001122', profile })).id)
  }

  async function buyHundred(from: number): Promise<void> {
    for (let index = from; index < from + 100; index++) {
      // Each purchase continues in the catalog where the one before it stopped: with ten lines,
      // index 3 takes products 30 to 39, wrapping round at the end.
      const lines = Array.from({ length: linesEach }, (_, line) => ({
        productId: productIds[(index * linesEach + line) % productIds.length] ?? '',
        quantity: 24,
        unitPrice: 3.35 + line,
        vatRecoveryBps: 0,
        batchNumber: `L-${index}`,
        expiresAt: '2099-12-31',
      }))
      const { purchase } = await purchases.complete({
        supplierId: supplierIds[index % supplierIds.length],
        supplierInvoiceNumber: `S-${index}`,
        lines,
        payments: index % 2 ? [{ method: 'transfer', amount: 100 }] : [],
      })
      if (index % 10 !== 8) continue
      // The return uses up an index of its own: 8 is bought, 9 is its return, and the loop goes on
      // at 10. A hundred indexes thus give 90 purchases and 10 returns.
      index++
      await purchases.createReturn({
        originalPurchaseId: purchase.id,
        lines: lines.map(({ productId }) => ({ productId, quantity: 1 })),
        reason: 'عبوات تالفة',
      })
    }
  }
  Object.assign(globalThis, { buyHundred })
}
