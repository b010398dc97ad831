/*
 * Posts the big shop's whole past in one pass, proves the result right and then times work on the
 * finished books. Accounting is enabled and the queue refilled before the clock starts. The
 * integrity check comes before all later figures, so none is taken from wrong books. The shop
 * closes even when a step throws.
 */
import type { IntegrityReport, PostingOutcome } from '#contract/accounting-results.ts'
import { refreshStatistics } from '#main/runtime/index.ts'
import { type BenchShop, openBenchShop } from '../bench-shop.ts'
import { compare, timesOf } from '../compare.ts'
import { type Figure, median } from '../figure.ts'
import { bareEntries } from './bare-entries.ts'
import { postFromTheBeginning } from './from-the-beginning.ts'
import { measureDashboard, measureReports } from './reports.ts'

const COMPARED_ENTRIES = 50_000

/** A pass over a whole year, the ones after it, and what is then read of the year. */
export async function measurePosting(bigShopFile: string): Promise<Figure[]> {
  const shop = await openBenchShop(bigShopFile)
  try {
    await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
    postFromTheBeginning(shop.bare)
    const start = performance.now()
    const { posted, failed } = await shop.request<PostingOutcome>('accounting:reconcile', undefined)
    // Time is shared over the documents posted: 20 seconds for 200,000 of them would be 100 µs
    // each.
    const microseconds = ((performance.now() - start) * 1000) / posted
    const { checks } = await shop.request<IntegrityReport>('accounting:integrity', undefined)
    if (failed > 0 || !checks.every(({ ok }) => ok))
      throw new Error(`The books of the big shop are wrong: ${JSON.stringify({ failed, checks })}`)
    refreshStatistics(shop.db)
    // The pass before has emptied the queue, so these 51 passes find nothing to post; their median
    // is the 26th time in order.
    const idle = await timesOf(() => shop.accounting.passes.postPending(), 0, 51)
    // The elements are awaited one after another, so no two measurements overlap. The bare SQL
    // copies journal entries that only exist once the pass is done.
    return [
      {
        name: `posting a document, among ${posted.toLocaleString('en-GB')} in one pass`,
        measured: microseconds,
        against: await bareEntries(bigShopFile, shop.bare, COMPARED_ENTRIES),
        reference: 'the bare SQL',
        unit: 'µs',
        aim: { ratio: 4 },
      },
      { name: 'a routine pass with nothing to do', measured: median(idle), unit: 'ms', aim: { value: 5 } },
      await measureTrialBalance(shop),
      ...(await measureReports(shop)),
      await measureDashboard(shop),
    ]
  } finally {
    await shop.close()
  }
}

function measureTrialBalance({ bare, request }: BenchShop): Promise<Figure> {
  const to = new Date()
  // Midnight, local time, on the same date a year ago. Both ends become ISO text, which sorts by
  // time, so BETWEEN can compare it.
  const from = new Date(to.getFullYear() - 1, to.getMonth(), to.getDate())
  const year = { from: from.toISOString(), to: to.toISOString() }
  const sums = bare.prepare(`
    SELECT "accountId", sum("debitCents"), sum("creditCents") FROM "JournalLine"
    WHERE "entryDate" BETWEEN ? AND ? GROUP BY "accountId"`)
  return compare("the year's trial balance", {
    aim: 2,
    rounds: 50,
    request: () => request('accounting:trial-balance', year),
    bare: () => sums.all(year.from, year.to),
  })
}
