import type { EntrySource, PartyType } from '#contract/accounting-results.ts'
import { newId } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'
import type { SystemKey } from '../chart/default-chart.ts'
import { accountIdOf, systemAccounts } from '../journal/books.ts'
import { insertEntry } from '../journal/write-entry.ts'

interface Details {
  readonly partyType?: PartyType
  readonly partyId?: string
  readonly costCenterId?: string
}

/** The books of a shop in Riyadh, which began on a day at noon, and into which a test can write any entry. */
export async function openLedger(begunOn: string, opening = { openingCash: 0, openingBank: 0 }) {
  inRiyadh()
  const shop = await openTestShop()
  {
    using _clock = testClock(`${begunOn}T09:00:00.000Z`)
    await shop.request('accounting:enable', opening)
  }

  /** Takes halalas, by system keys; credits are negative. A bare day means its noon. */
  function write(
    sourceType: EntrySource,
    date: string,
    amounts: Partial<Record<SystemKey, number>>,
    details: Details = {},
  ): void {
    shop.db.transaction(tx => {
      const ids = systemAccounts(tx)
      const lines = Object.entries(amounts).map(([key, cents]) => ({
        accountId: accountIdOf(ids, key as SystemKey),
        debitCents: Math.max(cents, 0),
        creditCents: Math.max(-cents, 0),
        ...details,
      }))
      insertEntry(tx, {
        sourceType,
        sourceId: newId(),
        description: sourceType,
        lines,
        date: date.length === 10 ? `${date}T09:00:00.000Z` : date,
      })
    })
  }
  return { ...shop, write }
}
