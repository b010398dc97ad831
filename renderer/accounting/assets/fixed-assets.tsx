/*
 * Defines the fixed-assets view of the books: what to load, the buttons above it, the register
 * itself and its export. The answer of `ask` reaches `AssetRegister` as `answer`. Both components
 * act through `books`, which opens dialogs by a task's kind, runs changes and shows notices.
 */
import { Calculator, Factory, Plus } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AssetSummary } from '#contract/accounting-results.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { accounting } from '../accounting-labels.ts'
import { moneyOf } from '../riyals.ts'
import { type ContentProps, type ControlsProps, view } from '../view.tsx'
import { assetsExport } from './assets-export.ts'

/**
 * The two components can be named here before they are written, because function declarations are
 * hoisted.
 */
export const fixedAssets = view<AssetSummary[]>({
  ask: () => ipcClient.accounting.assets(),
  Controls: AssetControls,
  Content: AssetRegister,
  table: assetsExport,
})

function AssetControls({ books }: ControlsProps) {
  const t = useT()
  // Both buttons write to the books, so without the right to post there are no controls at all.
  if (!books.canPost) return null
  // `books.change` supplies the key, which is passed on with the request. The notice comes after
  // the await, so a failed run announces nothing; a run that made 3 entries ends its notice with
  // ": 3".
  const depreciate = async (key: string) => {
    const { entries } = await ipcClient.accounting.runDepreciation({}, key)
    books.showNotice(`${t(accounting.depreciationDone)}: ${entries}`)
  }
  return (
    <>
      <Button look="primary" onClick={() => books.open({ kind: 'asset' })}>
        <Plus />
        {t(accounting.newAsset)}
      </Button>
      <Button disabled={books.isChanging} onClick={() => books.change(depreciate)}>
        <Calculator />
        {t(accounting.runDepreciation)}
      </Button>
    </>
  )
}

function AssetRegister({ answer: assets, books }: ContentProps<AssetSummary[]>) {
  const t = useT()
  if (assets.length === 0) return <EmptyState icon={<Factory />} title={t(accounting.noRows)} />
  const columns: Column<AssetSummary>[] = [
    {
      title: t(common.name),
      className: 'font-medium wrap-anywhere',
      cell: ({ name }) => <bdi>{name}</bdi>,
    },
    { title: t(accounting.assetDate), kind: 'date', cell: ({ purchaseDate }) => formatDate(purchaseDate) },
    { title: t(common.cost), kind: 'money', cell: ({ costCents }) => moneyOf(costCents) },
    {
      title: t(accounting.accumulated),
      kind: 'money',
      cell: ({ accumulatedCents }) => moneyOf(accumulatedCents),
    },
    { title: t(accounting.bookValue), kind: 'money', cell: ({ bookValueCents }) => moneyOf(bookValueCents) },
    {
      title: t(common.actions),
      isTitleHidden: true,
      kind: 'actions',
      // Three outcomes: a disposed asset shows a badge, any other shows the button to those who
      // may post, and for everyone else the cell stays empty. The button's accessible name
      // includes the asset, since the visible text is the same in each row.
      cell: asset =>
        asset.status === 'disposed' ? (
          <Badge>{t(accounting.disposed)}</Badge>
        ) : (
          books.canPost && (
            <Button
              size="small"
              aria-label={`${t(accounting.dispose)} ${asset.name}`}
              onClick={() => books.open({ kind: 'dispose', asset })}
            >
              {t(accounting.dispose)}
            </Button>
          )
        ),
    },
  ]
  return <RecordTable className="grow" rows={assets} columns={columns} />
}
