// The long run: KILLS=300 npx vitest run killed-sale --testTimeout=0
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { openDatabase, type Reader } from '#main/runtime/index.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { saleInput, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/**
 * Each round starts a process, kills it and checks the file; the environment variable sets the
 * number of rounds.
 */
const KILLS = Number(process.env.KILLS ?? 6)
const CHILD = join(import.meta.dirname, 'killed-sale.child.ts')
/** So many that most kills fall into the sale's transaction. */
const LINES = 20
/**
 * Must outlast all rounds together: at 20 units a sale it covers 50,000 sales.
 */
const STOCK = 1_000_000

test('a killed process leaves every answered sale, and no part of any other', async () => {
  const file = join(temporaryFolder(), 'shop.db')
  const payload = await prepareShop(file)
  // The invoice numbers found after the previous round. The file is kept between rounds, so losses
  // of older sales show up too.
  let stored: string[] = []
  for (let kill = 0; kill < KILLS; kill++) {
    // The numbers that the child printed, each written only after its sale was answered.
    const answered = await runAndKill(CHILD, 40, file, payload)
    const db = openDatabase(file)
    const numbers = db
      .all<{ invoiceNumber: string }>(sql`SELECT "invoiceNumber" FROM "Sale" ORDER BY "seq"`)
      .map(sale => sale.invoiceNumber)
    // Read before closing, as the next child needs the file to itself.
    const totals = totalsOf(db)
    db.close()

    // Stored sales must begin with exactly these, in this order. With 5 from before and 3
    // answered, 8 or 9 rows are right: the ninth was committed just before the kill.
    const known = [...stored, ...answered]
    expect(numbers.slice(0, known.length)).toEqual(known)
    // the last one may have been stored but not answered yet
    expect(numbers.length - known.length).toBeLessThanOrEqual(1)
    // The expected totals follow from the number of sales alone, so a sale that is missing rows in
    // one table, or left rows without a sale, makes them differ.
    expect(totals).toEqual(totalsAfter(numbers.length))
    stored = numbers
  }
  const db = openDatabase(file)
  expect(db.all(sql`SELECT * FROM pragma_integrity_check`)).toEqual([{ integrity_check: 'ok' }])
  db.close()
})

/** Writes a shop to the file, and returns a sale that touches every table that a sale can. */
async function prepareShop(file: string): Promise<string> {
  // The shift, product, stock and customer must exist before the copy, since the payload names
  // their ids and the child sells from the copied file.
  const shop = await openTestShop()
  await startShift(shop)
  const productId = await createProduct(shop, { sellingPrice: 2 })
  await shop.request('inventory:receive', { productId, quantity: STOCK, unitCost: 1 })
  const customer = await shop.request('customers:create', { name: 'Noor' })
  await shop.db.copyTo(file)
  // Twenty lines at 2 make 40, paid half in cash and half on account. Each line's addition also
  // writes a modifier row.
  const sale = await saleInput(shop, Array(LINES).fill({ productId, manualAddition: 'Hot' }), {
    saleType: 'credit',
    customerId: customer.id,
    payments: [
      { method: 'cash', amount: LINES },
      { method: 'credit', amount: LINES },
    ],
  })
  return JSON.stringify(sale)
}

/**
 * The subqueries without an aggregate read one row, which works because the shop has a single
 * customer, product and batch. `total` gives 0 where `sum` would give null, as when a child dies
 * before its first sale.
 */
const totalsOf = (db: Reader) =>
  db.get(sql`SELECT
    (SELECT count(*) FROM "SaleLineItem") AS "lines",
    (SELECT count(*) FROM "SaleLineModifier") AS "modifiers",
    (SELECT count(*) FROM "Payment") AS "payments",
    (SELECT "balanceCents" FROM "Customer") AS "owedCents",
    (SELECT "quantityOnHand" FROM "StockBalance") AS "onHand",
    (SELECT "quantityOnHand" FROM "ProductBatch") AS "inBatch",
    (SELECT "valueCents" FROM "ProductCostState") AS "stockValueCents",
    (SELECT -total("valueCents") FROM "InventoryMovement" WHERE "type" = 'sale') AS "costCents",
    (SELECT count(*) FROM "AuditLog" WHERE "action" = 'sale.complete') AS "auditRecords",
    (SELECT count(*) FROM "SyncEvent" WHERE "operation" = 'issued') AS "stockEvents",
    (SELECT count(*) FROM "SyncEvent" WHERE "entityType" = 'sale') AS "saleEvents"`)

/**
 * Three sales make 60 lines, 6 payments, 6000 cents owed and a stock of 999,940. Each unit costs
 * 100 cents and adds 100 cents to the debt, hence the same factor in both.
 */
function totalsAfter(sales: number) {
  const lines = sales * LINES
  return {
    lines,
    modifiers: lines,
    payments: 2 * sales,
    owedCents: 100 * lines,
    onHand: STOCK - lines,
    inBatch: STOCK - lines,
    stockValueCents: 100 * (STOCK - lines),
    costCents: 100 * lines,
    auditRecords: sales,
    stockEvents: lines,
    saleEvents: sales,
  }
}
