/*
 * Tests the asset register through the shop's own requests: buying, monthly depreciation,
 * disposal, and the journal entries and audit records that these leave. Most tests set a clock,
 * because the current moment decides which months have ended. Accounting is enabled under a
 * separate, earlier clock, so that a purchase doesn't count as older than the books unless a test
 * wants that. Amounts are sent in whole units and read back in cents.
 */
import { randomUUID } from 'node:crypto'
import { asc, eq, like } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { CreateAssetInput } from '#contract/accounting-assets.ts'
import { auditLogs } from '#main/access/tables.ts'
import { type Db, localDayText } from '#main/runtime/index.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import { journalEntries, journalLines } from '../tables.ts'
import { entriesOf } from '../test-books.ts'

/** Books that are older than any asset here, unless it says otherwise. */
async function openBooks(at = '1978-01-01T09:00:00.000Z') {
  // Months end at local midnight, and Riyadh is three hours ahead of UTC: 21:00 UTC on the last of
  // March is already April there.
  inRiyadh()
  const shop = await openTestShop()
  // The block bounds the early clock: `using` disposes of it at the closing brace, before an asset
  // is bought.
  {
    using _clock = testClock(at)
    await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  }
  // The default oven loses 90000 cents over 7 months. That is 12857.14 a month, of which 12857 are
  // posted.
  const buyAsset = (fields: Partial<CreateAssetInput> = {}) =>
    shop.request('accounting:create-asset', {
      name: 'Oven',
      cost: 1000,
      salvage: 100,
      usefulLifeMonths: 7,
      purchaseDate: '2027-01-15',
      fundedFrom: 'bank',
      ...fields,
    })
  return { ...shop, buyAsset }
}

/** The local day and the amount of each month's entry, in the order of posting. */
const depreciationIn = (db: Db) =>
  db
    .select({ date: journalEntries.entryDate, cents: journalLines.creditCents })
    .from(journalEntries)
    .innerJoin(journalLines, eq(journalLines.entryId, journalEntries.id))
    .where(eq(journalEntries.sourceType, 'depreciation'))
    .orderBy(asc(journalEntries.number))
    .all()
    .flatMap(({ date, cents }) => (cents > 0 ? [[localDayText(date), cents]] : []))

// On 10 April three months have ended for the oven, bought in January, and two for the shelf,
// bought at the end of February. A month counts in full from the month of purchase.
test('two assets are bought and depreciated; one is sold with a gain, the other scrapped', async () => {
  using _clock = testClock('2027-04-10T09:00:00.000Z')
  const { db, request, buyAsset } = await openBooks()
  const oven = await buyAsset({ vat: 150 })
  const shelf = await buyAsset({
    name: 'Shelf',
    cost: 300,
    salvage: 0,
    usefulLifeMonths: 3,
    purchaseDate: '2027-02-28',
    fundedFrom: 'cash',
  })
  // Five entries: 3 × 12857 for the oven and 2 × 10000 for the shelf make 58571.
  expect(await request('accounting:run-depreciation')).toEqual({ entries: 5, totalCents: 58_571 })
  // The months are already posted, so a second run finds nothing to do.
  expect(await request('accounting:run-depreciation')).toEqual({ entries: 0, totalCents: 0 })

  // The oven's book value is 100000 - 38571 = 61429, so selling it for 70000 gains 8571.
  const sale = { assetId: oven.id, proceeds: 700, receivedIn: 'bank', date: '2027-04-10' }
  expect(await request('accounting:dispose-asset', sale)).toEqual({ gainCents: 8571 })
  // The shelf still stands at 30000 - 20000 = 10000, all of which is lost without proceeds.
  const scrap = { assetId: shelf.id, proceeds: 0, receivedIn: 'cash', date: '2027-03-31' }
  expect(await request('accounting:dispose-asset', scrap)).toEqual({ gainCents: -10_000 })

  // Credits are shown as negative, so the amounts of each entry add up to zero. Lines without an
  // amount, such as the shelf's VAT, don't appear.
  expect(entriesOf(db)).toEqual([
    'Asset acquisition: Oven: fixed_assets 100000, vat_input 15000, bank -115000',
    'Asset acquisition: Shelf: fixed_assets 30000, cash -30000',
    'Depreciation Oven (1/7): depreciation_expense 12857, accumulated_depreciation -12857',
    'Depreciation Oven (2/7): depreciation_expense 12857, accumulated_depreciation -12857',
    'Depreciation Oven (3/7): depreciation_expense 12857, accumulated_depreciation -12857',
    'Depreciation Shelf (1/3): depreciation_expense 10000, accumulated_depreciation -10000',
    'Depreciation Shelf (2/3): depreciation_expense 10000, accumulated_depreciation -10000',
    'Asset disposal: Oven: bank 70000, accumulated_depreciation 38571, fixed_assets -100000, other_income -8571',
    'Asset disposal: Shelf: accumulated_depreciation 20000, fixed_assets -30000, general_expense 10000',
  ])
  // Disposed assets stay in the register with the depreciation and book value that they had at the
  // end.
  expect(await request('accounting:assets')).toEqual([
    { ...shelf, depreciatedMonths: 2, accumulatedCents: 20_000, bookValueCents: 10_000, status: 'disposed' },
    { ...oven, depreciatedMonths: 3, accumulatedCents: 38_571, bookValueCents: 61_429, status: 'disposed' },
  ])
  const depreciated = ['accounting.depreciation.run', 'Accounting', 'default']
  // The first record is skipped, as it comes from enabling accounting. A run that posts nothing is
  // recorded all the same.
  expect(auditTrail(db, like(auditLogs.action, 'accounting.%')).slice(1)).toEqual([
    ['accounting.asset.create', 'FixedAsset', oven.id, { name: 'Oven', costCents: 100_000 }],
    ['accounting.asset.create', 'FixedAsset', shelf.id, { name: 'Shelf', costCents: 30_000 }],
    [...depreciated, { entries: 5, totalCents: 58_571 }],
    [...depreciated, { entries: 0, totalCents: 0 }],
    ['accounting.asset.dispose', 'FixedAsset', oven.id, { gainCents: 8571 }],
    ['accounting.asset.dispose', 'FixedAsset', shelf.id, { gainCents: -10_000 }],
  ])
})

// Each row gives the purchase and the months that are expected to carry an amount. A month's share
// is rounded down and the last month takes the rest: 1000 cents over 3 months give 333, 333 and
// 334. With 500 cents over 600 months each share rounds down to 0, so the last month takes all
// 500. A purchase at 22:00 UTC on 29 February falls on 1 March locally, which makes March its
// first month.
test.each<[string, Partial<CreateAssetInput>, [string, number][]]>([
  [
    'month ends after the 31st, and a remainder',
    { purchaseDate: '2028-01-31', cost: 10, usefulLifeMonths: 3 },
    [
      ['2028-01-31', 333],
      ['2028-02-29', 333],
      ['2028-03-31', 334],
    ],
  ],
  [
    'a life that ends in the next year',
    { purchaseDate: '2026-11-30', cost: 11, salvage: 1, usefulLifeMonths: 4 },
    [
      ['2026-11-30', 250],
      ['2026-12-31', 250],
      ['2027-01-31', 250],
      ['2027-02-28', 250],
    ],
  ],
  [
    'the first hours of a local month',
    { purchaseDate: '2028-02-29T22:00:00.000Z', cost: 1, usefulLifeMonths: 1 },
    [['2028-03-31', 100]],
  ],
  [
    'months without an amount',
    { purchaseDate: '1978-05-09', cost: 5, usefulLifeMonths: 600 },
    [['2028-04-30', 500]],
  ],
])('depreciation by months: %s', async (_, fields, months) => {
  // The last month end before this moment is 30 April, the latest that a row expects.
  using _clock = testClock('2028-05-01T09:00:00.000Z')
  const { db, request, buyAsset } = await openBooks()
  // `salvage` comes before the spread, so a row can set its own.
  const { usefulLifeMonths } = await buyAsset({ salvage: 0, ...fields })
  const totalCents = months.reduce((sum, [, cents]) => sum + cents, 0)
  // Months without an amount count as entries of the run too, though the journal holds none for
  // them: 600 are reported where one is posted.
  expect(await request('accounting:run-depreciation')).toEqual({ entries: usefulLifeMonths, totalCents })
  expect(depreciationIn(db)).toEqual(months)
  expect((await request('accounting:assets'))[0]).toMatchObject({ status: 'fully_depreciated' })
})

// February counts only once its last day is included: up to the 27th just January is posted, up to
// the 28th February follows.
test('a run up to a day takes the month that ends on it', async () => {
  const { db, request, buyAsset } = await openBooks()
  await buyAsset()
  await request('accounting:run-depreciation', { upTo: '2027-02-27' })
  expect(depreciationIn(db)).toEqual([['2027-01-31', 12_857]])
  await request('accounting:run-depreciation', { upTo: '2027-02-28' })
  expect(depreciationIn(db).at(-1)).toEqual(['2027-02-28', 12_857])
})

// Three assets show how far a run gets. The lamp's December is posted before the month is closed,
// the shelf's January lies after it, and the oven's two months lie before it.
test('a closed month ends the run; once its year can’t be opened again, the month is made up for', async () => {
  using _clock = testClock('2028-02-10T09:00:00.000Z')
  const { db, request, buyAsset } = await openBooks('2026-12-01T09:00:00.000Z')
  await buyAsset({ name: 'Lamp', cost: 10, salvage: 0, usefulLifeMonths: 1, purchaseDate: '2027-12-05' })
  await request('accounting:run-depreciation')
  await buyAsset({ name: 'Shelf', cost: 20, salvage: 0, usefulLifeMonths: 1, purchaseDate: '2028-01-05' })
  // Entered last, but its months, December and January, are the oldest and fall into the closed
  // period.
  await buyAsset({ cost: 30, salvage: 0, usefulLifeMonths: 2, purchaseDate: '2026-12-15' })
  await request('accounting:close-month', { year: 2027, month: 12 })
  // The run stops at the oven, whose first month is locked. What it posted for the shelf before
  // that stays.
  await expect(request('accounting:run-depreciation')).rejects.toThrow('The accounting period is locked')
  const beforeClose = [
    ['2027-12-31', 1000],
    ['2028-01-31', 2000],
  ]
  expect(depreciationIn(db)).toEqual(beforeClose)
  const runs = auditTrail(db, eq(auditLogs.action, 'accounting.depreciation.run'))
  // The failed run still leaves an audit record, with the one entry that it managed to post.
  expect(runs.at(-1)?.at(-1)).toEqual({ entries: 1, totalCents: 2000 })

  await request('accounting:reopen-month', { reason: 'Depreciation' })
  expect(await request('accounting:close-year', { year: 2027 })).toMatchObject({ entryPosted: true })
  // With the year closed for good, the oven's two months of 1500 are no longer refused but posted
  // on the first day of the next year.
  expect(await request('accounting:run-depreciation')).toEqual({ entries: 2, totalCents: 3000 })
  expect(depreciationIn(db)).toEqual([...beforeClose, ['2028-01-01', 1500], ['2028-01-01', 1500]])
})

// By 10 April 14 months have ended since the purchase in February of the year before. The till's
// life of 12 is used up; the van comes with 14 × 750 = 10500, and the remaining 1500 go to the
// opening balance.
test('what the shop owned before brings its past depreciation along, outside the expense', async () => {
  using _clock = testClock('2027-04-10T09:00:00.000Z')
  const { db, request, buyAsset } = await openBooks()
  const used = { fundedFrom: 'opening', purchaseDate: '2026-02-10', cost: 120, salvage: 0 } as const
  await buyAsset({ ...used, name: 'Till', usefulLifeMonths: 12 })
  await buyAsset({ ...used, name: 'Van', usefulLifeMonths: 16 })
  // The day may lie ahead of the clock: April is posted as the van's fifteenth month, though it
  // hasn't ended yet.
  await request('accounting:run-depreciation', { upTo: '2027-04-30' })
  expect(entriesOf(db)).toEqual([
    'Asset acquisition: Till: fixed_assets 12000, accumulated_depreciation -12000',
    'Asset acquisition: Van: fixed_assets 12000, accumulated_depreciation -10500, opening_balance -1500',
    'Depreciation Van (15/16): depreciation_expense 750, accumulated_depreciation -750',
  ])
  const [van, till] = await request('accounting:assets')
  expect(van).toMatchObject({ status: 'active', depreciatedMonths: 15, bookValueCents: 750 })
  expect(till).toMatchObject({ status: 'fully_depreciated', depreciatedMonths: 12, bookValueCents: 0 })
})

test('what was bought before the books began can only be an opening asset', async () => {
  using _clock = testClock('2027-04-10T09:00:00.000Z')
  const { db, buyAsset } = await openBooks('2027-04-10T08:00:00.000Z')
  const isRefused = 'This asset was bought before accounting started: choose "Already owned".'
  // Bought one day before the books began, which is refused for both ways of paying.
  for (const fundedFrom of ['cash', 'bank'] as const)
    await expect(buyAsset({ purchaseDate: '2027-04-09', fundedFrom })).rejects.toThrow(isRefused)
  expect(entriesOf(db)).toEqual([])
  await buyAsset({ purchaseDate: '2027-04-09', fundedFrom: 'opening' })
  // on the first day nobody can tell
  await buyAsset({ purchaseDate: '2027-04-10', fundedFrom: 'cash' })
  expect(entriesOf(db)).toHaveLength(2)
})

// All 240 months of these assets have ended, which gives the run enough to do for a disposal to
// come in between.
test('an asset that is disposed of during a long run stays disposed of', async () => {
  using _clock = testClock('2027-04-10T09:00:00.000Z')
  const { request, buyAsset } = await openBooks()
  const old = { purchaseDate: '2007-01-15', usefulLifeMonths: 240 }
  for (let count = 0; count < 5; count++) await buyAsset(old)
  const { id: assetId } = await buyAsset({ ...old, name: 'Van' })
  // Not awaited, so that the disposal is sent while the run may still be at work.
  const run = request('accounting:run-depreciation')
  // The disposal falls into the month of purchase. No month has ended by then, so no depreciation
  // has to be posted first.
  await request('accounting:dispose-asset', {
    assetId,
    proceeds: 0,
    receivedIn: 'cash',
    date: '2007-01-15',
  })
  const { entries } = await run
  const [van] = await request('accounting:assets')
  expect(van).toMatchObject({ id: assetId, status: 'disposed' })
  // The other five assets get all their months. For the van the run may count only those that the
  // register shows, whether the disposal came before or after them.
  expect(entries).toBe(5 * 240 + (van?.depreciatedMonths ?? 0))
})

// The title of each case is the message that is expected. A cost of 0.004 comes to zero cents, and
// a salvage value equal to the cost of 1000 is already too high.
test.each<[string, Partial<CreateAssetInput>]>([
  ['Cost must be greater than zero.', { cost: 0.004, salvage: 0 }],
  ['Salvage value must be below the cost.', { salvage: 1000 }],
  ['Opening assets carry no VAT.', { fundedFrom: 'opening', vat: 1 }],
])('%s', async (message, fields) => {
  const { db, request, buyAsset } = await openBooks()
  await expect(buyAsset(fields)).rejects.toThrow(message)
  expect(await request('accounting:assets')).toEqual([])
  expect(entriesOf(db)).toEqual([])
})

// A purchase date far ahead would otherwise bar every disposal up to that day. Today's date is
// accepted instead, yesterday's isn't, and proceeds equal to the cost leave neither gain nor loss.
test('an asset with a mistyped year can be taken out of the books again', async () => {
  using _clock = testClock('2027-03-31T09:00:00.000Z')
  const { request, buyAsset } = await openBooks()
  const { id: assetId } = await buyAsset({ purchaseDate: '2072-03-30' })
  const takeBack = { assetId, proceeds: 1000, receivedIn: 'bank' }
  await expect(request('accounting:dispose-asset', { ...takeBack, date: '2027-03-30' })).rejects.toThrow(
    'date',
  )
  expect(await request('accounting:dispose-asset', { ...takeBack, date: '2027-03-31' })).toEqual({
    gainCents: 0,
  })
  expect(await request('accounting:integrity')).toMatchObject({ healthy: true })
})

test('a disposal is refused until the asset is ready for it', async () => {
  // Twenty seconds before midnight on 31 March in Riyadh, so March has not ended yet.
  using _clock = testClock('2027-03-31T20:59:40.000Z')
  const { request, buyAsset } = await openBooks()
  const { id } = await buyAsset()
  const dispose = (date: string, assetId = id) =>
    request('accounting:dispose-asset', { assetId, proceeds: 0, receivedIn: 'cash', date })
  await expect(dispose('2027-03-10', 'unknown')).rejects.toThrow('Asset not found.')
  // The day before the purchase is refused, and so is a moment more than a minute ahead of the
  // clock.
  await expect(dispose('2027-01-14')).rejects.toThrow('Invalid disposal date.')
  await expect(dispose('2027-03-31T21:01:00.000Z')).rejects.toThrow('Invalid disposal date.')

  await request('accounting:run-depreciation', { upTo: '2027-01-31' })
  // February has ended before 10 March but isn't posted yet, so the book value would be too high.
  await expect(dispose('2027-03-10')).rejects.toThrow('Run depreciation up to the disposal date first.')
  await request('accounting:run-depreciation')
  // half a minute ahead, when March has ended
  await expect(dispose('2027-03-31T21:00:10.000Z')).rejects.toThrow('Run depreciation up to')
  // January and February are posted: 25714 - 100000 is a loss of 74286, as there are no proceeds.
  expect(await dispose('2027-03-10')).toEqual({ gainCents: 2 * 12_857 - 100_000 })
  await expect(dispose('2027-03-10')).rejects.toThrow('This asset was already disposed.')
})

test('nothing can be done with assets before accounting is switched on', async () => {
  // Opens the shop without `openBooks`, which would enable accounting.
  const { request } = await openTestShop()
  await expect(request('accounting:run-depreciation')).rejects.toThrow('Accounting is not enabled.')
})

test('a long run of depreciation that is sent again is answered as the first time', async () => {
  using _clock = testClock('2027-04-10T09:00:00.000Z')
  const { router, buyAsset } = await openBooks()
  await buyAsset({ purchaseDate: '2022-01-15', usefulLifeMonths: 60, cost: 700 })
  const key = randomUUID()
  // Both calls carry the same key, which marks the second as a repeat of the first.
  const depreciate = () => router.request('accounting:run-depreciation', {}, () => {}, key)
  const outcome = { entries: 60, totalCents: 60_000 }
  // 60000 cents over 60 ended months. A second run in its own right would report zero entries; the
  // repeat must return the first outcome.
  expect([await depreciate(), await depreciate()]).toEqual([outcome, outcome])
})
