/*
 * Checks a new asset, stores it and posts its acquisition, all in one transaction, so an entry
 * that is refused, as in a closed period, leaves no asset behind. `fundedFrom` decides the course.
 * For `opening` the entry is dated now and brings past depreciation along; any other value names
 * the account that is credited with price and VAT on the day of purchase. The stored row is then
 * read back for the answer.
 */
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateAssetInput } from '#contract/accounting-assets.ts'
import type { AssetSummary } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import {
  type Db,
  findRow,
  insertRow,
  isoNow,
  keepAnswer,
  localDayText,
  mustExist,
  newId,
} from '#main/runtime/index.ts'
import { momentOf } from '../calendar.ts'
import { seedChart } from '../chart/seed-chart.ts'
import { requireEnabled, systemAccounts } from '../journal/books.ts'
import { Cr, Dr } from '../journal/draft.ts'
import { fixedAssets } from '../tables.ts'
import { writeAssetEntry } from './asset-entry.ts'
import { assetSummary } from './asset-summaries.ts'
import { depreciationOf, endedMonths } from './depreciation.ts'

/**
 * Enters an asset into the register and the books. One that the shop had before it kept books comes with the
 * depreciation of its past months, which is no expense of this year.
 */
export function createAsset(db: Db, input: CreateAssetInput, actor: AuthenticatedUser): AssetSummary {
  const { cost, salvage, vat, ...fields } = input
  const { name, usefulLifeMonths, fundedFrom } = fields
  const costCents = toCents(cost)
  const salvageCents = toCents(salvage)
  const vatCents = toCents(vat ?? 0)
  const asset = { ...fields, purchaseDate: momentOf(fields.purchaseDate), costCents, salvageCents }
  return db.transaction(tx => {
    const { cutoverAt } = requireEnabled(tx)
    // Tested in cents, so that a cost which rounds to nothing is refused too.
    if (costCents === 0) throw refusal(accountingMessages.assetWithoutCost)
    // Equal values are refused as well, since nothing would be left to depreciate.
    if (salvageCents >= costCents) throw refusal(accountingMessages.salvageNotBelowCost)
    if (fundedFrom === 'opening' && vatCents > 0) throw refusal(accountingMessages.openingAssetWithVat)
    // Compares local days, not moments: a purchase on the day the books began passes, whatever the
    // hour. Without a cutover there is nothing to compare with.
    if (fundedFrom !== 'opening' && cutoverAt && localDayText(asset.purchaseDate) < localDayText(cutoverAt))
      throw refusal(accountingMessages.assetBeforeBooks)

    const id = newId()
    const now = isoNow()
    // A bought asset starts at zero and leaves its months to the depreciation run, even those that
    // have already ended.
    const depreciatedMonths = fundedFrom === 'opening' ? endedMonths(asset, now) : 0
    const accumulatedCents = depreciationOf(asset, depreciatedMonths)
    insertRow(tx, fixedAssets, {
      id,
      ...asset,
      depreciatedMonths,
      accumulatedCents,
      status: depreciatedMonths === usefulLifeMonths ? 'fully_depreciated' : 'active',
    })
    // Comes before `systemAccounts`, so that the accounts named in the lines are there when their
    // ids are read.
    seedChart(tx)
    // Both variants balance. An owned asset of 12000 with 10500 depreciated credits 1500 to the
    // opening balance; a bought one of 100000 with 15000 VAT credits 115000. The VAT has its own
    // account and is not depreciated.
    writeAssetEntry(tx, systemAccounts(tx), {
      sourceType: 'asset_acquisition',
      sourceId: id,
      userId: storedUserId(actor),
      description: `Asset acquisition: ${name}`,
      assetName: name,
      ...(fundedFrom === 'opening'
        ? {
            date: now,
            lines: [
              Dr('fixed_assets', costCents),
              Cr('accumulated_depreciation', accumulatedCents),
              Cr('opening_balance', costCents - accumulatedCents),
            ],
          }
        : {
            date: asset.purchaseDate,
            lines: [
              Dr('fixed_assets', costCents),
              Dr('vat_input', vatCents),
              Cr(fundedFrom, costCents + vatCents),
            ],
          }),
    })
    recordChange(tx, {
      actor,
      action: 'accounting.asset.create',
      entity: 'FixedAsset',
      entityId: id,
      newValue: { name, costCents },
    })
    return keepAnswer(tx, assetSummary(mustExist(findRow(tx, fixedAssets, id))))
  })
}
