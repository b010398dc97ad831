/*
 * Checks that starting and ending a shift, and opening, using and closing the drawer, each roll
 * back as a whole. A trigger aborts the insert into "SyncEvent", the lists and the trail must then
 * equal those from before, and the same change has to succeed afterwards.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { deskTrail } from './test-desk.ts'

test('a change whose outbox event can’t be written leaves nothing behind, and can be repeated', async () => {
  const { db, request } = await openTestShop()
  const state = async () => [await request('shifts:list', {}), await request('cash:list', {}), deskTrail(db)]
  async function failOnce<Result>(change: () => Promise<Result>): Promise<Result> {
    const before = await state()
    db.execute(
      `CREATE TRIGGER "full" BEFORE INSERT ON "SyncEvent" BEGIN SELECT raise(ABORT, 'disk full'); END`,
    )
    await expect(change()).rejects.toThrow('The operation could not be completed.')
    // Dropped before the change is repeated, as the second run would abort as well.
    db.execute('DROP TRIGGER "full"')
    expect(await state()).toEqual(before)
    return await change()
  }
  const { id: shiftId } = await failOnce(() => request('shifts:start', { openingCash: 0 }))
  await failOnce(() => request('shifts:end', { shiftId, actualCash: 0 }))
  const { id: sessionId } = await failOnce(() => request('cash:open', { openingBalance: 0 }))
  await failOnce(() => request('cash:transact', { sessionId, kind: 'deposit', amount: 5 }))
  await failOnce(() => request('cash:close', { sessionId, actualBalance: 5 }))
})
