import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DisposeAssetInput } from '#contract/accounting-assets.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { type Db, findRow, isoNow, keepAnswer, localDayText, nowMs, updateRow } from '#main/runtime/index.ts'
import { momentOf } from '../calendar.ts'
import { seedChart } from '../chart/seed-chart.ts'
import { requireEnabled, systemAccounts } from '../journal/books.ts'
import { Cr, Dr } from '../journal/draft.ts'
import { fixedAssets } from '../tables.ts'
import { writeAssetEntry } from './asset-entry.ts'
import { endedMonths } from './depreciation.ts'

/** A browser's clock may be ahead of ours. */
const CLOCK_DIFFERENCE_MS = 60_000

/** Takes a sold or scrapped asset out of the books. What it brought beyond its book value is a gain. */
export function disposeAsset(
  db: Db,
  input: DisposeAssetInput,
  actor: AuthenticatedUser,
): { gainCents: number } {
  const proceedsCents = toCents(input.proceeds)
  const date = momentOf(input.date)
  return db.transaction(tx => {
    requireEnabled(tx)
    if (Date.parse(date) > nowMs() + CLOCK_DIFFERENCE_MS)
      throw refusal(accountingMessages.disposalDateInvalid)
    const asset = findRow(tx, fixedAssets, input.assetId)
    if (!asset) throw notFound(accountingMessages.assetUnknown)
    if (asset.status === 'disposed') throw refusal(accountingMessages.alreadyDisposed)
    // by the day: what is bought and sold on one day may have its times the wrong way round
    if (localDayText(date) < firstDayOf(asset)) throw refusal(accountingMessages.disposalDateInvalid)
    if (asset.depreciatedMonths < endedMonths(asset, date))
      throw refusal(accountingMessages.depreciationBehind)

    const { id, name, costCents, accumulatedCents } = asset
    const gainCents = proceedsCents + accumulatedCents - costCents
    seedChart(tx)
    writeAssetEntry(tx, systemAccounts(tx), {
      sourceType: 'asset_disposal',
      sourceId: id,
      date,
      userId: storedUserId(actor),
      description: `Asset disposal: ${name}`,
      assetName: name,
      lines: [
        Dr(input.receivedIn, proceedsCents),
        Dr('accumulated_depreciation', accumulatedCents),
        Cr('fixed_assets', costCents),
        gainCents > 0 ? Cr('other_income', gainCents) : Dr('general_expense', -gainCents),
      ],
    })
    updateRow(tx, fixedAssets, id, { status: 'disposed' })
    recordChange(tx, {
      actor,
      action: 'accounting.asset.dispose',
      entity: 'FixedAsset',
      entityId: id,
      newValue: { gainCents },
    })
    return keepAnswer(tx, { gainCents })
  })
}

/** A purchase that was entered with a future date by mistake can be taken back today. */
const firstDayOf = ({ purchaseDate }: { readonly purchaseDate: string }): string => {
  const now = isoNow()
  return localDayText(purchaseDate < now ? purchaseDate : now)
}
