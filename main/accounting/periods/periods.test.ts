/*
 * Exercises the closing of months, dates and years through the request channels, on newly opened
 * books and with a clock set by hand. The books start at the clock's time when they are opened, so
 * some tests open them under one clock and go on under a later one. Posted amounts are keyed by
 * account code, in whole units with debits positive, while results are in cents: 100 comes back as
 * 10000. Most expected times are ends of days in Riyadh.
 */
import { inArray } from 'drizzle-orm'
import { expect, test, vi } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openEmptyBooks } from '../entries/test-entries.ts'
import { entriesOf } from '../test-books.ts'

const HOUR_MS = 3_600_000
/** In Riyadh, a day ends at 21:00 UTC. */
const LAST_MS = 'T20:59:59.999Z'

test('months are closed once they are over, and opened again one by one', async () => {
  // This becomes the start of the books, so November can be closed but October can't.
  using _begin = testClock('2026-11-20T09:00:00.000Z')
  const { db, request } = await openEmptyBooks()
  const close = async (year: number, month: number) =>
    (await request('accounting:close-month', { year, month })).lockedThrough
  const reopen = async (reason = 'Forgotten bill') =>
    (await request('accounting:reopen-month', { reason })).lockedThrough
  await expect(reopen()).rejects.toThrow('No month is closed.')
  await expect(close(2026, 10)).rejects.toThrow('This month is before accounting started.')

  // One millisecond before January's last. The advance below reaches that last moment, which is
  // already enough to close the month.
  using clock = testClock('2027-01-31T20:59:59.998Z')
  await expect(close(2027, 1)).rejects.toThrow('The month has not finished yet.')
  await clock.advance(1)
  expect(await close(2026, 11)).toBe(`2026-11-30${LAST_MS}`)
  expect(await close(2027, 1)).toBe(`2027-01-31${LAST_MS}`)
  await expect(close(2027, 1)).rejects.toThrow('This month is already closed.')
  // December was never closed by itself, but January's lock covers it.
  await expect(close(2026, 12)).rejects.toThrow('This month is already closed.')

  // Sets the time of reopening apart from the time of closing, so that the history can't mix them
  // up unnoticed.
  await clock.advance(HOUR_MS)
  // December was closed with January, so it had no record of its own
  expect(await reopen()).toBe(`2026-12-31${LAST_MS}`)
  expect(await reopen()).toBe(`2026-11-30${LAST_MS}`)
  // October ended before the books began, so no lock is left.
  expect(await reopen()).toBeNull()
  const reopened = { reopenedAt: '2027-01-31T21:59:59.999Z', reopenReason: 'Forgotten bill' }
  // January and November were closed at the same moment, so the later record comes first.
  // December's was written last, but takes the old lock as its closing time and therefore sorts to
  // the end.
  expect(await request('accounting:month-closes')).toMatchObject([
    { year: 2027, month: 1, closedAt: `2027-01-31${LAST_MS}`, ...reopened },
    { year: 2026, month: 11, closedAt: `2027-01-31${LAST_MS}`, ...reopened },
    { year: 2026, month: 12, closedAt: `2026-12-31${LAST_MS}`, ...reopened },
  ])
  // The reopened record doesn't stand in the way of closing the month again.
  expect(await close(2026, 11)).toBe(`2026-11-30${LAST_MS}`)

  const { reopenReason: reason } = reopened
  const actions = ['accounting.month.close', 'accounting.month.reopen']
  // The slice leaves out the first closing of November, and at the end its reopening and second
  // closing. Refused requests leave no record to count.
  expect(auditTrail(db, inArray(auditLogs.action, actions)).slice(1, 4)).toEqual([
    ['accounting.month.close', 'Accounting', '2027-01', { year: 2027, month: 1 }],
    ['accounting.month.reopen', 'Accounting', '2027-01', { reason }],
    ['accounting.month.reopen', 'Accounting', '2026-12', { reason }],
  ])
})

// A bare date means the end of that day, while a full time is taken exactly.
test('the books are locked through a day or a moment, never back', async () => {
  using _begin = testClock('2027-03-01T09:00:00.000Z')
  const { db, request, post } = await openEmptyBooks()
  using _now = testClock('2027-03-15T09:00:00.000Z')
  const lock = async (through: string) => (await request('accounting:lock-period', { through })).lockedThrough
  await expect(lock('2027-02-28')).rejects.toThrow('Date is before accounting started.')
  // The 15th ends at 21:00 UTC, and the clock stands at 09:00.
  await expect(lock('2027-03-15')).rejects.toThrow('A period cannot be closed in the future.')
  expect(await lock('2027-03-14')).toBe(`2027-03-14${LAST_MS}`)
  // This is 09:00 UTC, exactly the clock's time, which is the latest moment that can be locked.
  const noon = '2027-03-15T12:00:00.000+03:00'
  expect(await lock(noon)).toBe('2027-03-15T09:00:00.000Z')
  await expect(lock(noon)).rejects.toThrow('The period is already closed through a later date.')
  // An entry at the locked moment is refused; the one a millisecond later below goes through.
  await expect(post(noon, { 5400: 1, 1110: -1 })).rejects.toThrow(
    'The accounting period is locked for this date.',
  )
  await post('2027-03-15T09:00:00.001Z', { 5400: 1, 1110: -1 })

  // The lock lies within March, so March is reopened although it was never closed as a month.
  // February ended before the books began, which leaves no lock.
  expect(await request('accounting:reopen-month', { reason: 'Bill' })).toMatchObject({ lockedThrough: null })
  const closes = await request('accounting:month-closes')
  expect(closes).toMatchObject([{ year: 2027, month: 3, closedAt: '2027-03-15T09:00:00.000Z' }])
  // The audit keeps the input as it was given, not the moment worked out from it.
  expect(auditTrail(db, inArray(auditLogs.action, ['accounting.period.lock']))).toEqual([
    ['accounting.period.lock', 'Accounting', 'default', { through: '2027-03-14' }],
    ['accounting.period.lock', 'Accounting', 'default', { through: noon }],
  ])
})

test("a year's profit goes into retained earnings, and its months stay closed", async () => {
  using clock = testClock(`2026-12-31${LAST_MS}`)
  const { db, request, post } = await openEmptyBooks()
  const closeYear = (year: number) => request('accounting:close-year', { year })
  await post(`2026-12-31${LAST_MS}`, { 1110: 100, 4100: -100 })
  await post('2026-01-01', { 5400: 30, 1110: -30 })
  // This entry and the next fall just outside 2026 on either side, so their 7 and 8 must not show
  // up in the profit.
  await post('2025-12-31', { 5400: 7, 1110: -7 })
  await post('2027-01-01', { 5400: 8, 1110: -8 })
  // The 5 of returns counts, but account 5300 is evened out by the next entry and gets no closing
  // line.
  await post('2026-05-01', { 4200: 5, 5300: -5 })
  await post('2026-05-02', { 5300: 5, 1110: -5 })
  await expect(closeYear(2027)).rejects.toThrow('The year has not finished yet.')

  await clock.advance(1)
  // the lock of its months doesn't close the year
  await request('accounting:close-month', { year: 2026, month: 12 })
  expect(await request('accounting:status')).toMatchObject({ closedYear: null })
  // 100 of sales less 5 of returns and 30 of expenses leaves 65, or 6500 cents.
  const outcome = { year: 2026, profitCents: 6500, entryPosted: true }
  expect(await closeYear(2026)).toEqual(outcome)
  // Debits are positive here: 10000 against credits of 500, 3000 and 6500.
  expect(entriesOf(db).at(-1)).toBe(
    'Year-end closing 2026: sales_revenue 10000, sales_returns -500, general_expense -3000, retained_earnings -6500',
  )
  expect((await request('accounting:journal', { sourceType: 'year_close' })).items).toMatchObject([
    { entryDate: `2026-12-31${LAST_MS}`, sourceId: '2026', lines: Array(4).fill({ memo: 'Close 2026' }) },
  ])
  expect(await request('accounting:status')).toMatchObject({
    lockedThrough: `2026-12-31${LAST_MS}`,
    closedYear: 2026,
  })
  expect(auditTrail(db, inArray(auditLogs.action, ['accounting.year.close']))).toEqual([
    ['accounting.year.close', 'Accounting', '2026', outcome],
  ])

  await expect(closeYear(2026)).rejects.toThrow('This year is already closed.')
  // 2025 was never closed itself, but years up to the last closed one are refused.
  await expect(closeYear(2025)).rejects.toThrow('This year is already closed.')
  await expect(request('accounting:reopen-month', { reason: 'Bill' })).rejects.toThrow(
    'The year 2026 is closed; its months cannot be reopened.',
  )
})

// Each row holds the entries to post, the profit in cents and the closing lines expected. A loss
// debits retained earnings, a profit of zero gives them no line, and accounts that are even give
// no entry at all.
test.each<[string, Record<string, number>[], number, string]>([
  ['a loss', [{ 5400: 3, 1110: -3 }], -300, 'general_expense -300, retained_earnings 300'],
  ['as much spent as earned', [{ 5400: 3, 4100: -3 }], 0, 'sales_revenue 300, general_expense -300'],
  [
    'accounts that are even',
    [
      { 5400: 3, 1110: -3 },
      { 5400: -3, 1110: 3 },
    ],
    0,
    '',
  ],
])('a year with %s', async (_, entries, profitCents, closing) => {
  using clock = testClock(`2026-12-31${LAST_MS}`)
  const { db, request, post } = await openEmptyBooks()
  for (const amounts of entries) await post('2026-06-01', amounts)
  await clock.advance(1)
  const year = 2026
  expect(await request('accounting:close-year', { year })).toEqual({
    year,
    profitCents,
    entryPosted: closing !== '',
  })
  // Skips the entries posted by the test, leaving only what the closing added.
  expect(entriesOf(db).slice(entries.length)).toEqual(closing ? [`Year-end closing 2026: ${closing}`] : [])
})

test('what is posted while the year is summed up is closed with it', async () => {
  using clock = testClock(`2026-12-31${LAST_MS}`)
  const { db, request, post } = await openEmptyBooks()
  await post('2026-06-01', { 5400: 3, 1110: -3 })
  await clock.advance(1)
  const readApart = db.readApart
  // Posts the second expense after the sums were read but before the transaction starts. With the
  // old sums the result would be -300 instead of -700.
  vi.spyOn(db, 'readApart').mockImplementationOnce(async (...queries) => {
    const rows = await readApart(...queries)
    await post('2026-06-02', { 5400: 4, 1110: -4 })
    return rows
  })
  expect(await request('accounting:close-year', { year: 2026 })).toMatchObject({ profitCents: -700 })
})

test('a year can be closed after months of the next one, which stay closed', async () => {
  using _begin = testClock('2026-11-20T09:00:00.000Z')
  const { request, post } = await openEmptyBooks()
  await post('2026-12-01', { 1110: 100, 4100: -100 })
  using _later = testClock('2027-03-05T09:00:00.000Z')
  const reopen = () => request('accounting:reopen-month', { reason: 'Bill' })
  const status = async () => {
    const { lockedThrough, closedYear } = await request('accounting:status')
    return [lockedThrough, closedYear]
  }
  // Locks December 2026 too, so the year's closing entry has to pass a lock that is already beyond
  // its date.
  await request('accounting:close-month', { year: 2027, month: 2 })
  expect(await request('accounting:close-year', { year: 2026 })).toMatchObject({ profitCents: 10_000 })
  // Closing 2026 didn't pull the lock back from February to December.
  expect(await status()).toEqual([`2027-02-28${LAST_MS}`, 2026])
  // The two calls open February and January; the third would reach into the closed year.
  await reopen()
  await reopen()
  await expect(reopen()).rejects.toThrow('The year 2026 is closed; its months cannot be reopened.')
  expect(await status()).toEqual([`2026-12-31${LAST_MS}`, 2026])
})

test('a year without any profit or loss is open again with its December', async () => {
  using clock = testClock(`2026-12-31${LAST_MS}`)
  const { request, post } = await openEmptyBooks()
  await clock.advance(1)
  const closeYear = () => request('accounting:close-year', { year: 2026 })
  // Nothing was posted, so the refusal that follows can only come from the closed year in the
  // settings.
  expect(await closeYear()).toMatchObject({ entryPosted: false })
  await expect(closeYear()).rejects.toThrow('This year is already closed.')
  // Without a closing entry nothing blocks this. It also clears the closed year, so that the year
  // can take an entry and be closed again.
  await request('accounting:reopen-month', { reason: 'Bill' })
  await post('2026-12-31', { 5400: 3, 1110: -3 })
  expect(await closeYear()).toMatchObject({ profitCents: -300 })
})

test('reopening the first month of the books leaves a closed year before them closed', async () => {
  using _begin = testClock('2027-01-10T09:00:00.000Z')
  const { request, post } = await openEmptyBooks()
  // Dated before the start of the books, so that 2026 has a loss and gets a closing entry.
  await post('2026-06-01', { 5400: 3, 1110: -3 })
  await request('accounting:close-year', { year: 2026 })
  using _later = testClock('2027-02-05T09:00:00.000Z')
  await request('accounting:close-month', { year: 2027, month: 1 })
  const reopen = () => request('accounting:reopen-month', { reason: 'Bill' })
  // December ended before the books began, so the lock falls back to the closing entry's date
  // rather than to null.
  expect(await reopen()).toMatchObject({ lockedThrough: `2026-12-31${LAST_MS}` })
  await expect(reopen()).rejects.toThrow('The year 2026 is closed; its months cannot be reopened.')
})

test('no period is closed if the application ends before its documents are posted', async () => {
  using clock = testClock(`2026-12-31${LAST_MS}`)
  const { request, jobs } = await openEmptyBooks()
  await clock.advance(1)
  // All three are started without waiting. Each handler first awaits the posting of what is
  // pending, and the stop below comes before that is done.
  const closings = [
    request('accounting:close-month', { year: 2026, month: 12 }),
    request('accounting:lock-period', { through: '2026-12-31' }),
    request('accounting:close-year', { year: 2026 }),
  ]
  await jobs.stop()
  for (const closing of closings)
    await expect(closing).rejects.toMatchObject({ code: 'DATABASE_UNAVAILABLE' })
  // The failed posting kept each handler from reaching its own closing step, so no lock was set.
  expect(await request('accounting:status')).toMatchObject({ lockedThrough: null })
})
