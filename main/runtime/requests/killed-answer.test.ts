// The long run: KILLS=300 npx vitest run killed-answer --testTimeout=0
import { spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { endWithTests } from '#main/testing/end-with-tests.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, saleInput, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { findRow, openDatabase, type Reader } from '../database/index.ts'
import { answeredRequests } from './tables.ts'

/**
 * Shared among the cases: with the four below, 4 gives each of them one kill, and 300 gives 75.
 */
const KILLS = Number(process.env.KILLS ?? 4)
const CHILD = join(import.meta.dirname, 'killed-answer.child.ts')

interface Case {
  readonly channel: string
  readonly payload: unknown
  /** What has changed after so many requests, and the answer to the last. */
  readonly after: (count: number) => [changed: Partial<ReturnType<typeof recordsIn>>, answer: object]
}

// In each round a child process commits one request and is killed before it can answer; then the
// same key is sent twice to a shop opened on the file that it left. Both answers must match the
// committed change, and the totals must show that change once.
test('what was committed before a kill is answered after it, and not recorded again', async () => {
  const { shop, cases } = await prepareShop()
  const before = recordsIn(shop.db)
  const repeat = async ({ channel, payload, after }: Case) => {
    const file = join(temporaryFolder(), 'shop.db')
    // Each case has its own copy, so the cases can run side by side and compare with the same
    // `before`. The rounds of a case share the file, so their changes add up, which is why `after`
    // takes a count.
    await shop.db.copyTo(file)
    for (let count = 1; count <= KILLS / cases.length; count++) {
      const key = randomUUID()
      const request = JSON.stringify({ channel, payload, key })
      const child = endWithTests(spawn(process.execPath, [CHILD, file, request], { stdio: 'inherit' }))
      // Windows knows no signals, and calls it 1
      expect((await once(child, 'exit'))[0]).not.toBe(0)

      const db = openDatabase(file)
      // A child that failed before its commit would also end with something other than 0; the row
      // proves that the request was committed.
      expect(findRow(db, answeredRequests, key)).toBeDefined()
      const { router, jobs } = await openTestShop({ db })
      const [changed, answer] = after(count)
      for (const _ of ['the first repeat', 'the second'])
        expect(await router.request(channel, payload, () => {}, key)).toMatchObject(answer)
      // Each round sends its key three times, once in the child and twice here. After two rounds
      // of cash:transact there must be 2 movements, not 6.
      expect(recordsIn(db)).toEqual({ ...before, ...changed })
      await jobs.stop()
      db.close()
    }
  }
  await Promise.all(cases.map(repeat))
})

async function prepareShop() {
  const shop = await openTestShop()
  await startShift(shop)
  const tea = await createProduct(shop, { sellingPrice: 2 })
  await shop.request('inventory:receive', { productId: tea, quantity: 10_000, unitCost: 1 })
  const { id: customerId } = await shop.request('customers:create', { name: 'Noor' })
  // One sale on account feeds two cases: the returns take one unit a round from its 1000, and the
  // payments take 1 a round from its debt of 2000.
  const sale = await sell(shop, [{ productId: tea, quantity: 1000 }], onAccount(customerId, 2000))
  const { id: sessionId } = await shop.request('cash:open', { openingBalance: 100 })
  const toReturn = { originalSaleId: sale.id, reason: 'Not needed', refundMethod: 'cash' }
  // The prepared sale has number 1, so a count of 1 gives 000002. Returns continue from the same
  // number, although none came before.
  const numberAfter = (count: number) => String(1 + count).padStart(6, '0')
  const cases: Case[] = [
    {
      channel: 'sales:complete',
      payload: await saleInput(shop, [{ productId: tea }]),
      after: count => [{ sales: 1 + count }, { sale: { invoiceNumber: `INV-${numberAfter(count)}` } }],
    },
    {
      channel: 'sales:create-return',
      payload: { ...toReturn, lines: [{ productId: tea, quantity: 1 }] },
      after: count => [{ returns: count }, { invoiceNumber: `INV-RET-${numberAfter(count)}` }],
    },
    {
      channel: 'customers:record-payment',
      payload: { customerId, method: 'cash', amount: 1 },
      // The table holds cents and the answer whole units: after three payments, 199,700 and 1997.
      after: count => [{ debtCents: 200_000 - 100 * count }, { balance: 2000 - count }],
    },
    {
      channel: 'cash:transact',
      payload: { sessionId, kind: 'deposit', amount: 5 },
      after: count => [{ cashMovements: count }, { currentBalance: 100 + 5 * count }],
    },
  ]
  return { shop, cases }
}

/**
 * The subquery for the debt names no customer, so it relies on the shop having just the one from
 * `prepareShop`.
 */
const recordsIn = (db: Reader) =>
  db.get<Record<'sales' | 'returns' | 'debtCents' | 'cashMovements', number>>(sql`SELECT
    (SELECT count(*) FROM "Sale" WHERE "kind" = 'sale') AS "sales",
    (SELECT count(*) FROM "Sale" WHERE "kind" = 'return') AS "returns",
    (SELECT "balanceCents" FROM "Customer") AS "debtCents",
    (SELECT count(*) FROM "CashTransaction") AS "cashMovements"`)
