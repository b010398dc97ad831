import { asc, eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DepreciationInput } from '#contract/accounting-assets.ts'
import type { DepreciationOutcome } from '#contract/accounting-results.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, findRow, isoNow, keepAnswer, mustExist } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { endOf } from '../calendar.ts'
import { seedMissingAccounts } from '../chart/seed-chart.ts'
import { requireEnabled, systemAccounts } from '../journal/books.ts'
import { inShortTransactions } from '../posting/short-transactions.ts'
import { fixedAssets } from '../tables.ts'
import { depreciateMonth } from './depreciate-month.ts'
import { endOfLifeMonth } from './depreciation.ts'

const AT_ONCE = 50
const NEVER_ABORTED = new AbortController().signal

/**
 * Depreciates every asset by the months that have ended until then. A refused month ends the run, but those before it
 * stay posted. So each batch has its own audit record, which says what was committed with it.
 */
export async function runDepreciation(
  db: Db,
  { upTo }: DepreciationInput,
  actor: AuthenticatedUser,
): Promise<DepreciationOutcome> {
  requireEnabled(db)
  seedMissingAccounts(db)
  const end = upTo ? endOf(upTo) : isoNow()
  const { id, status, seq } = fixedAssets
  const assets = db.select({ id }).from(fixedAssets).where(eq(status, 'active')).orderBy(asc(seq)).all()
  const run = { entries: 0, totalCents: 0 }
  let stoppedBy: unknown

  await inShortTransactions(db, NEVER_ABORTED, tx => {
    const accounts = systemAccounts(tx)
    const batch = { entries: 0, totalCents: 0 }
    while (assets[0] && !stoppedBy && batch.entries < AT_ONCE) {
      // read anew: it may have been disposed of since the last transaction
      const asset = mustExist(findRow(tx, fixedAssets, assets[0].id))
      if (asset.status !== 'active' || endOfLifeMonth(asset, asset.depreciatedMonths + 1) > end) {
        assets.shift()
        continue
      }
      try {
        batch.totalCents += tx.part(() => depreciateMonth(tx, accounts, asset, actor))
        batch.entries++
      } catch (failure) {
        stoppedBy = failure
      }
    }
    run.entries += batch.entries
    run.totalCents += batch.totalCents
    const foundNothing = run.entries === 0 && !stoppedBy
    if (batch.entries > 0 || foundNothing)
      recordChange(tx, {
        actor,
        action: 'accounting.depreciation.run',
        entity: 'Accounting',
        entityId: ONLY_ROW,
        newValue: batch,
      })
    if (stoppedBy) return false
    // a run that was cut short has no answer yet: sent again, it does the rest
    if (assets.length === 0) keepAnswer(tx, run)
    return assets.length > 0
  })
  if (stoppedBy) throw stoppedBy
  return run
}
