/*
 * Turns the asset register into a single-section table for export, with one row for each asset and
 * a footer of totals. Cells are matched to columns by position, so columns, rows and footer must
 * change together: name, date, three amounts, status. The nulls in the footer hold the places of
 * the date and the status.
 */
import { sumOf } from '#common/sum-of.ts'
import type { AssetSummary } from '#contract/accounting-results.ts'
import type { ExportTable } from '#contract/table-export.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDate } from '#renderer/ui/format-date.ts'
import { accounting } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { amounts } from '../statements/statement.ts'

/**
 * Disposed assets are listed and counted in the totals as well. Two assets costing 10000 and 5000
 * cents total 15000, even if one is disposed.
 */
export const assetsExport = (assets: readonly AssetSummary[], _: Filter, t: Translate): ExportTable => ({
  title: t(accounting.tabAssets),
  fileName: 'fixed-assets',
  sections: [
    {
      columns: [
        { label: t(common.name) },
        { label: t(accounting.assetDate), kind: 'date' },
        { label: t(common.cost), kind: 'money' },
        { label: t(accounting.accumulated), kind: 'money' },
        { label: t(accounting.bookValue), kind: 'money' },
        { label: t(common.status) },
      ],
      rows: assets.map(({ name, purchaseDate, status, ...asset }) => [
        name,
        formatDate(purchaseDate),
        ...amounts(asset.costCents, asset.accumulatedCents, asset.bookValueCents),
        status === 'disposed' ? t(accounting.disposed) : null,
      ]),
      footer: [
        t(common.total),
        null,
        ...amounts(
          sumOf(assets, ({ costCents }) => costCents),
          sumOf(assets, ({ accumulatedCents }) => accumulatedCents),
          sumOf(assets, ({ bookValueCents }) => bookValueCents),
        ),
        null,
      ],
    },
  ],
})
