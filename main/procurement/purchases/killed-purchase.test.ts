// The long run: KILLS=300 npx vitest run killed-purchase --testTimeout=0
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { openDatabase } from '#main/runtime/index.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { purchaseInput } from '#main/testing/test-purchase.ts'
import { purchases } from '../tables.ts'
import { pdfOf } from '../test-files.ts'
import { openBuyingShop, writtenByBuying } from './test-buying.ts'

const KILLS = Number(process.env.KILLS ?? 3)
const CHILD = join(import.meta.dirname, 'killed-purchase.child.ts')
/** So many that most kills fall into the purchase's transaction. */
const LINES = 20

test('a purchase whose answer a kill has swallowed is one purchase when it is sent again', async () => {
  const file = join(temporaryFolder(), 'shop.db')
  const payload = await prepareShop(file)

  const first = spawnSync(process.execPath, [CHILD, file, payload, '0', 'after-commit'], { encoding: 'utf8' })
  expect(first.stdout).toBe('')
  let stored = wholePurchasesIn(file)
  expect(stored, first.stderr).toHaveLength(1)

  const answered: string[] = []
  for (let kill = 0; kill < KILLS; kill++) {
    answered.push(...(await runAndKill(CHILD, 40, file, payload, String(answered.length))))
    expect(answered.slice(0, stored.length)).toEqual(stored)
    stored = wholePurchasesIn(file)
    expect(stored.slice(0, answered.length)).toEqual(answered)
    // the last one may have been stored but not answered yet
    expect(stored.length - answered.length).toBeLessThanOrEqual(1)
  }
})

/** Writes a shop to the file, and returns a purchase that touches every table that a purchase can. */
async function prepareShop(file: string): Promise<string> {
  const { db, supplierId, tea } = await openBuyingShop()
  await db.copyTo(file)
  const fields = { payments: [{ method: 'cash' as const, amount: LINES }], attachments: [pdfOf()] }
  return JSON.stringify(purchaseInput(supplierId, Array(LINES).fill({ productId: tea }), fields))
}

/** The ids of the stored purchases, oldest first. Fails unless all of each is there, and no part of another. */
function wholePurchasesIn(file: string): string[] {
  const db = openDatabase(file)
  const stored = db.select({ id: purchases.id }).from(purchases).orderBy(purchases.seq).all()
  const written = writtenByBuying(db)
  db.close()
  const documents = stored.length
  const lines = documents * LINES
  expect(written).toEqual({
    documents,
    payments: documents,
    files: documents,
    auditRecords: documents,
    lines,
    onHand: lines,
    inBatches: lines,
    movements: lines,
    stockEvents: lines,
    stockValueCents: 1150 * lines,
    owedCents: 1050 * lines,
  })
  return stored.map(({ id }) => id)
}
