// The long run: KILLS=300 npx vitest run killed-answer --testTimeout=0
import { spawnSync } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, saleInput, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { openDatabase } from '../database/index.ts'

const KILLS = Number(process.env.KILLS ?? 4)
const CHILD = join(import.meta.dirname, 'killed-answer.child.ts')

test('what was committed before a kill is answered and not repeated after it', async () => {
  const { file, requests } = await prepareShop()
  const before = recordsIn(file)
  const rounds = Math.ceil(KILLS / requests.length)
  for (let round = 1; round <= rounds; round++) {
    const keyed = JSON.stringify(requests.map(request => ({ ...request, key: randomUUID() })))
    let known: string[] = []
    for (const _ of requests) {
      const { signal, answers } = send(file, keyed)
      expect(signal).toBe('SIGKILL')
      expect(answers.slice(0, known.length)).toEqual(known)
      known = answers
    }
    const { signal, answers } = send(file, keyed)
    expect(signal).toBe(null)
    expect(answers.slice(0, known.length)).toEqual(known)

    const { numbers, ...counts } = recordsIn(file)
    expect(counts).toEqual({
      sales: before.sales + round,
      returns: before.returns + round,
      debtCents: before.debtCents - 100 * round,
      cashMovements: before.cashMovements + round,
    })
    const [sold, returned] = answers.map(answer => JSON.parse(answer))
    expect(numbers.slice(-2)).toEqual([sold.sale.invoiceNumber, returned.invoiceNumber])
  }
})

function send(file: string, requests: string) {
  const { signal, stdout } = spawnSync(process.execPath, [CHILD, file, requests], {
    encoding: 'utf8',
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  return { signal, answers: stdout.split('\n').slice(0, -1) }
}

/** A shop in a file, and one request of each kind, which it can carry out again and again. */
async function prepareShop() {
  const shop = await openTestShop()
  await startShift(shop)
  const tea = await createProduct(shop, { sellingPrice: 2 })
  await shop.request('inventory:receive', { productId: tea, quantity: 10_000, unitCost: 1 })
  const { id: customerId } = await shop.request('customers:create', { name: 'Noor' })
  const sale = await sell(shop, [{ productId: tea, quantity: 1000 }], onAccount(customerId, 2000))
  const { id: sessionId } = await shop.request('cash:open', { openingBalance: 100 })
  const file = join(temporaryFolder(), 'shop.db')
  await shop.db.copyTo(file)
  const toReturn = { originalSaleId: sale.id, reason: 'Not needed', refundMethod: 'cash' }
  const requests = [
    { channel: 'sales:complete', payload: await saleInput(shop, [{ productId: tea }]) },
    { channel: 'sales:create-return', payload: { ...toReturn, lines: [{ productId: tea, quantity: 1 }] } },
    { channel: 'customers:record-payment', payload: { customerId, method: 'cash', amount: 1 } },
    { channel: 'cash:transact', payload: { sessionId, kind: 'deposit', amount: 5 } },
  ]
  return { file, requests }
}

function recordsIn(file: string) {
  const db = openDatabase(file)
  const counts = db.get<Record<'sales' | 'returns' | 'debtCents' | 'cashMovements', number>>(sql`SELECT
    (SELECT count(*) FROM "Sale" WHERE "kind" = 'sale') AS "sales",
    (SELECT count(*) FROM "Sale" WHERE "kind" = 'return') AS "returns",
    (SELECT "balanceCents" FROM "Customer") AS "debtCents",
    (SELECT count(*) FROM "CashTransaction") AS "cashMovements"`)
  const documents = db.all<{ invoiceNumber: string }>(sql`SELECT "invoiceNumber" FROM "Sale" ORDER BY "seq"`)
  db.close()
  return { ...counts, numbers: documents.map(({ invoiceNumber }) => invoiceNumber) }
}
