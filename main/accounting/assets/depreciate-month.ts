import { and, eq, gte } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { storedUserId } from '#main/access/index.ts'
import { prepared, type Reader, type Slot, type Tx, updateRow } from '#main/runtime/index.ts'
import { type AccountIds, readAccountingSettings } from '../journal/books.ts'
import { Cr, Dr } from '../journal/draft.ts'
import { momentAfter } from '../journal/post-draft.ts'
import { fixedAssets, journalEntries } from '../tables.ts'
import { writeAssetEntry } from './asset-entry.ts'
import { depreciationOf, endOfLifeMonth } from './depreciation.ts'

/** Depreciates the asset by its next month, and returns the amount. A month without one has no entry. */
export function depreciateMonth(
  tx: Tx,
  accounts: AccountIds,
  asset: typeof fixedAssets.$inferSelect,
  actor: AuthenticatedUser,
): number {
  const { id, name, usefulLifeMonths } = asset
  const month = asset.depreciatedMonths + 1
  const accumulatedCents = depreciationOf(asset, month)
  const cents = accumulatedCents - asset.accumulatedCents
  writeAssetEntry(tx, accounts, {
    sourceType: 'depreciation',
    sourceId: `${id}:${month}`,
    userId: storedUserId(actor),
    date: postingDate(tx, endOfLifeMonth(asset, month)),
    description: `Depreciation ${name} (${month}/${usefulLifeMonths})`,
    assetName: name,
    lines: [Dr('depreciation_expense', cents), Cr('accumulated_depreciation', cents)],
  })
  updateRow(tx, fixedAssets, id, {
    depreciatedMonths: month,
    accumulatedCents,
    status: month === usefulLifeMonths ? 'fully_depreciated' : 'active',
  })
  return cents
}

const selectYearCloseFrom = prepared((db, year: Slot<string>) =>
  db
    .select({ id: journalEntries.id })
    .from(journalEntries)
    .where(and(eq(journalEntries.sourceType, 'year_close'), gte(journalEntries.sourceId, year)))
    .limit(1),
)

/**
 * A closed month can be reopened until its year or a later one has its closing entry. What was forgotten until then is
 * posted right after the closed period, or the asset could never be depreciated further.
 */
function postingDate(db: Reader, date: string): string {
  const { lockedThrough } = readAccountingSettings(db)
  if (lockedThrough === null || date > lockedThrough) return date
  const isClosedForGood = selectYearCloseFrom.get(db, String(new Date(date).getFullYear())) !== undefined
  return isClosedForGood ? momentAfter(lockedThrough) : date
}
