import { and, asc, eq, gte } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DepreciationInput } from '#contract/accounting-assets.ts'
import type { DepreciationOutcome } from '#contract/accounting-results.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import {
  changedRow,
  type Db,
  findRow,
  isoNow,
  prepared,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { endOf } from '../calendar.ts'
import { seedMissingAccounts } from '../chart/seed-chart.ts'
import { type AccountIds, readAccountingSettings, requireEnabled, systemAccounts } from '../journal/books.ts'
import { Cr, Dr } from '../journal/draft.ts'
import { momentAfter } from '../journal/post-draft.ts'
import { inShortTransactions } from '../posting/short-transactions.ts'
import { fixedAssets, journalEntries } from '../tables.ts'
import { writeAssetEntry } from './asset-entry.ts'
import { depreciationOf, endOfLifeMonth } from './depreciation.ts'

type Asset = typeof fixedAssets.$inferSelect

const AT_ONCE = 50
const NEVER = new AbortController().signal

/**
 * Depreciates every asset by the months that have ended until then. A refused month ends the run, but those before it
 * stay posted. So each batch has an audit record of its own, which says what was committed with it.
 */
export async function runDepreciation(
  db: Db,
  { upTo }: DepreciationInput,
  actor: AuthenticatedUser,
): Promise<DepreciationOutcome> {
  requireEnabled(db)
  seedMissingAccounts(db)
  const end = upTo ? endOf(upTo) : isoNow()
  const assetIds = db
    .select({ id: fixedAssets.id })
    .from(fixedAssets)
    .where(eq(fixedAssets.status, 'active'))
    .orderBy(asc(fixedAssets.seq))
    .all()
    .map(({ id }) => id)
  const run = { entries: 0, totalCents: 0 }
  let refusal: unknown

  await inShortTransactions(db, NEVER, tx => {
    const accounts = systemAccounts(tx)
    const batch = { entries: 0, totalCents: 0 }
    while (assetIds[0] && !refusal && batch.entries < AT_ONCE) {
      // read anew: it may have been disposed of since the last transaction
      const asset = changedRow(findRow(tx, fixedAssets, assetIds[0]))
      if (asset.status !== 'active' || endOfLifeMonth(asset, asset.depreciatedMonths + 1) > end) {
        assetIds.shift()
        continue
      }
      try {
        batch.totalCents += tx.part(() => depreciateByOneMonth(tx, accounts, asset, actor))
        batch.entries++
      } catch (failure) {
        refusal = failure
      }
    }
    const hasFoundNothing = run.entries === 0 && !refusal
    if (batch.entries > 0 || hasFoundNothing)
      recordChange(tx, {
        actor,
        action: 'accounting.depreciation.run',
        entity: 'Accounting',
        entityId: ONLY_ROW,
        newValue: batch,
      })
    run.entries += batch.entries
    run.totalCents += batch.totalCents
    return assetIds.length > 0 && !refusal
  })
  if (refusal) throw refusal
  return run
}

/** Returns the month's amount. */
function depreciateByOneMonth(tx: Tx, accounts: AccountIds, asset: Asset, actor: AuthenticatedUser): number {
  const { id, name, usefulLifeMonths } = asset
  const month = asset.depreciatedMonths + 1
  const accumulatedCents = depreciationOf(asset, month)
  const cents = accumulatedCents - asset.accumulatedCents
  writeAssetEntry(tx, accounts, {
    ...{ sourceType: 'depreciation', sourceId: `${id}:${month}`, userId: storedUserId(actor) },
    date: postingDate(tx, endOfLifeMonth(asset, month)),
    ...{ description: `Depreciation ${name} (${month}/${usefulLifeMonths})`, assetName: name },
    lines: [Dr('depreciation_expense', cents), Cr('accumulated_depreciation', cents)],
  })
  updateRow(tx, fixedAssets, id, {
    ...{ depreciatedMonths: month, accumulatedCents },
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
 * A closed month can be reopened until its year or a later one has its closing entry. From then on, what was forgotten
 * is posted right after the closed period, or the asset could never be depreciated further.
 */
function postingDate(db: Reader, date: string): string {
  const { lockedThrough } = readAccountingSettings(db)
  const isLocked = lockedThrough !== null && date <= lockedThrough
  return isLocked && selectYearCloseFrom.get(db, String(new Date(date).getFullYear()))
    ? momentAfter(lockedThrough)
    : date
}
