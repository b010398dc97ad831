/*
 * Opens a drawer one minute before 21:00 UTC and deposits at 21:00, so that the session and its
 * movement fall into two adjoining periods, then compares both periods' reports before and after
 * the drawer is closed.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('a drawer session belongs to the period that opened it, and each movement to its own time', async () => {
  using clock = testClock('2027-03-01T20:59:00.000Z')
  const { request } = await openTestShop()
  const { id: sessionId } = await request('cash:open', { openingBalance: 100 })
  await clock.advance(60_000)
  await request('cash:transact', { sessionId, kind: 'deposit', amount: 20 })
  // Both bounds are included, so the evening has to end a millisecond before the night begins.
  const evening = { from: '2027-03-01T20:00:00Z', to: '2027-03-01T20:59:59.999Z' }
  const night = { from: '2027-03-01T21:00:00Z', to: '2027-03-02T20:59:59.999Z' }
  const figures = async (period: typeof night) => {
    const { sessionCount, totalDifference, totalDeposits } = await request('reports:cash', period)
    return [sessionCount, totalDifference, totalDeposits]
  }
  expect([await figures(evening), await figures(night)]).toEqual([
    [0, 0, 0], // it is still open
    [0, 0, 20],
  ])
  // 100 at opening and 20 deposited make 120; counting 117 leaves −3.
  await request('cash:close', { sessionId, actualBalance: 117 })
  expect([await figures(evening), await figures(night)]).toEqual([
    [1, -3, 0],
    [0, 0, 20],
  ])
})
