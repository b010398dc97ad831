// The long run: KILLS=300 npx vitest run killed-signing --testTimeout=0
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { nowMs, openDatabase } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { chainAt } from '#main/testing/test-chain.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { saleInput } from '#main/testing/test-sale.ts'
import { allRecords, countTo, openTill } from './test-till.ts'

const KILLS = Number(process.env.KILLS ?? 4)
const CHILD = join(import.meta.dirname, 'killed-signing.child.ts')
/** Long enough for a retry round to take up the sales of the life before. */
const BETWEEN_LIVES_MS = 3 * 60_000

test('however often the till is killed, every sale gets one e-invoice and the chain stays whole', async () => {
  await using gateway = await startTestGateway()
  const till = await openTill(gateway)
  const file = join(till.userDataFolder, 'shop.db')
  // The children work on this copy of the prepared till, and each life goes on with what the one
  // before left in it.
  await till.db.copyTo(file)
  const payload = JSON.stringify(
    await saleInput(till, [{ productId: till.tea }], { customerId: till.customerId }),
  )
  const firstStart = nowMs()
  // Life 2, for example, starts six minutes after firstStart.
  const startOf = (life: number) => new Date(firstStart + life * BETWEEN_LIVES_MS).toISOString()

  const answered: string[] = []
  for (const life of countTo(KILLS))
    answered.push(...(await runAndKill(CHILD, 120, file, gateway.baseUrl, startOf(life), payload)))

  // Later than any life: with four kills the clock stands 15 minutes after the first start.
  using _clock = testClock(startOf(KILLS + 1))
  const db = openDatabase(file)
  const shop = await till.restart({ db })
  // a round takes 25, and a life can leave as many unsent
  for (const _ of countTo(2 * KILLS)) await shop.request('zatca:retry-now')
  const sold = db.select({ id: sales.id, invoiceNumber: sales.invoiceNumber }).from(sales).all()
  const records = allRecords(db)
  db.close()

  const numbers = sold.map(({ invoiceNumber }) => invoiceNumber)
  // Only a subset is asked for, because a kill can fall after a sale is stored and before its
  // number is printed.
  expect(numbers).toEqual(expect.arrayContaining(answered))
  // Both lists are sorted but keep duplicates, so a sale with two records fails here just like one
  // with none.
  expect(records.map(({ saleId }) => saleId).sort()).toEqual(sold.map(({ id }) => id).sort())
  // The counter values must run on without a gap or a repeat, in the order of the records.
  expect(records.map(({ icv, status }) => [icv, status])).toEqual(
    countTo(sold.length).map(icv => [icv, 'accepted']),
  )
  expect(chainAt(gateway)).toEqual(countTo(sold.length))
  // The gateway must hold the same numbers, including those of sales that no child lived to
  // report.
  expect(
    gateway
      .invoices('production')
      .map(({ id }) => id)
      .sort(),
  ).toEqual(numbers.sort())
})
