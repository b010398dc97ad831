/*
 * Lays out the stocktake tab from one request of the page: the toolbar with the open stocktake and
 * its buttons, the warnings, the table to count in and the recent stocktakes. The toolbar and
 * warnings read the request's value directly, while the table waits inside `Loaded`, which is
 * given the same request. Buttons and table are keyed by the stocktake's id, so that when another
 * one becomes active both start with fresh state. A running change locks the table as well as the
 * buttons.
 */
import { ClipboardList } from 'lucide-react'
import type { ReactNode } from 'react'
import { isolated } from '#common/unicode-text.ts'
import type { SafeStocktakeSummary } from '#contract/stocktakes.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Toolbar } from '#renderer/ui/page.tsx'
import { inventory } from '../inventory-labels.ts'
import type { InventoryPage } from '../use-inventory.ts'
import { CountTable } from './count-table.tsx'
import { StocktakeButtons } from './stocktake-buttons.tsx'
import { counting, stocktakeStatusLabels } from './stocktake-labels.ts'

/**
 * Must have an entry for each status, as the recent list looks its badge tone up here; open ones
 * occur there too, because that list is cut from all stocktakes.
 */
const TONES = { open: 'accent', completed: 'good', cancelled: 'neutral' } as const

interface StocktakeTabProps {
  readonly page: InventoryPage
  readonly tabs: ReactNode
}

export function StocktakeTab({ page, tabs }: StocktakeTabProps) {
  const t = useT()
  const { stocktakes, changing } = page
  // The value is undefined until the first load answers, and the defaults then leave the warnings
  // and the recent list out. With three stocktakes open, the first is `active` and `olderOpen`
  // holds two, so the warning says 2 and names the second, the one that shows next.
  const { active, recent = [], olderOpen = [] } = stocktakes.value ?? {}
  // Without this permission the lines can still be seen, but the buttons to complete or cancel are
  // not rendered.
  const mayCount = page.may('inventory.stocktake')
  return (
    <>
      <Toolbar>
        {tabs}
        {active && (
          <div className="flex min-w-0 flex-1 flex-col items-start text-small">
            <h2 className="flex max-w-full font-semibold">
              <CutText>{active.label}</CutText>
            </h2>
            <p className="text-tiny text-quiet">
              {active.lineCount} {t(inventory.productsCount)} · {t(stocktakeStatusLabels[active.status])}
            </p>
          </div>
        )}
        {active && mayCount && <StocktakeButtons key={active.id} stocktake={active} page={page} />}
      </Toolbar>
      {active?.leftOutCount && (
        <Alert tone="warn">
          {fill(t(counting.leftOut), { total: active.lineCount, count: active.leftOutCount })}
        </Alert>
      )}
      {olderOpen[0] && (
        <Alert tone="warn">
          {fill(t(counting.olderOpen), {
            count: olderOpen.length,
            name: isolated(olderOpen[0].label),
          })}
        </Alert>
      )}
      <ListCard>
        <Loaded request={stocktakes} label={t(common.loading)}>
          {({ active }) =>
            active ? (
              <CountTable
                key={active.id}
                lines={active.lines}
                mayCount={mayCount}
                isLocked={changing.isBusy}
              />
            ) : (
              <EmptyState icon={<ClipboardList />} title={t(inventory.noOpenStocktake)} />
            )
          }
        </Loaded>
      </ListCard>
      {recent.length > 0 && <RecentStocktakes stocktakes={recent} />}
    </>
  )
}

function RecentStocktakes({ stocktakes }: { readonly stocktakes: readonly SafeStocktakeSummary[] }) {
  const t = useT()
  return (
    <section className="flex items-center gap-5 overflow-x-auto text-small whitespace-nowrap">
      <h2 className="font-medium text-quiet">{t(inventory.recentStocktakes)}</h2>
      {stocktakes.map(({ id, label, status }) => (
        <p key={id} className="flex max-w-80 shrink-0 items-center gap-2">
          <CutText>{label}</CutText>
          <Badge tone={TONES[status]}>{t(stocktakeStatusLabels[status])}</Badge>
        </p>
      ))}
    </section>
  )
}
