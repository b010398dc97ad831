// The long run: KILLS=300 npx vitest run killed-restore --testTimeout=0
import { readdirSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { sales } from '#main/sales/tables.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openBackedUpShop } from './test-backed-up-shop.ts'

// a process that loads the whole service takes five times as long to start on Wine
const KILLS = Number(process.env.KILLS ?? (process.platform === 'win32' ? 2 : 5))
const CHILD = join(import.meta.dirname, 'killed-restore.child.ts')
/**
 * Drops everything but digits: 'number INV-000123' gives 123. Null and undefined give NaN, which
 * fails every comparison.
 */
const numberOf = (text: string | null | undefined): number => Number(text?.replace(/\D/g, ''))

test('killed at any moment of a backup or a restore, the next start has a whole shop and a readable list', async () => {
  const folder = temporaryFolder()
  const shop = await openBackedUpShop(folder)
  const tea = await createProduct(shop, { sellingPrice: 5, initialStock: 1_000_000 })
  await startShift(shop)
  let lastNumber = numberOf((await sell(shop, [{ productId: tea }])).invoiceNumber)
  // The child opens the same folder, so this process must have let go of the database first.
  await shop.close()

  const outcomes = new Set<string>()
  for (let kill = 0; kill < KILLS; kill++) {
    const answers = await runAndKill(CHILD, 1200, folder, tea)
    // The first word of the last answer tells how far the child came, such as 'backup' or
    // 'restored'. It is empty if the kill came before the first answer.
    outcomes.add(answers.at(-1)?.split(' ')[0] ?? '')
    const given = answers.filter(answer => answer.startsWith('number')).map(numberOf)
    // The highest, not the latest: each restore takes the child back to an older database, and the
    // numbers must rise all the same. Without an answer the old value stays.
    lastNumber = Math.max(lastNumber, ...given)

    const next = await openBackedUpShop(folder)
    expect(next.db.get(sql`PRAGMA integrity_check`)).toEqual({ integrity_check: 'ok' })
    expect(next.db.select().from(sales).all().length).toBeGreaterThan(0)
    const { items } = await next.request('backup:list')
    // The child writes this line only after the request has succeeded, so a backup it names must
    // outlast the kill.
    for (const answer of answers.filter(line => line.startsWith('backup')))
      expect(items.map(({ id }) => `backup ${id}`)).toContain(answer)
    for (const { id } of items.slice(0, 3))
      expect(await next.request('backup:validate', id)).toMatchObject({ valid: true })
    const number = numberOf((await sell(next, [{ productId: tea }])).invoiceNumber)
    // Above, not exactly one more: the child may have been killed between a sale and its answer,
    // and a restore may leave a gap.
    expect(number, 'never given before').toBeGreaterThan(lastNumber)
    lastNumber = number
    await next.close()
    // Looked at after the start and the close, which must have cleared what the kill left half
    // done beside the database and among the backups.
    const unfinished = [dirname(next.file), next.backups].flatMap(each => readdirSync(each))
    expect(unfinished.filter(name => /\.part|\.restoring|\.tmp/.test(name))).toEqual([])
    // Windows removes no name of an open file
    if (process.platform !== 'win32')
      expect(statSync(next.file).nlink, 'no copy is still the open database').toBe(1)
  }
  if (process.env.KILLS) console.log(`${KILLS} kills, after ${[...outcomes].join(', ')}`)
})
