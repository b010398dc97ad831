import type { ReactNode } from 'react'
import type { InventoryAlertsSummary } from '#contract/inventory.ts'
import { useT } from '#renderer/ui/language.ts'
import { inventory } from './inventory-labels.ts'
import { Valuation } from './valuation.tsx'

const COUNTS = [
  ['lowStockCount', inventory.lowStock],
  ['outOfStockCount', inventory.outOfStock],
  ['expiredCount', inventory.expired],
  ['damagedCount', inventory.damaged],
  ['expiringSoonCount', inventory.expiringSoon],
] as const

interface AlertCardsProps {
  /** Until they are loaded the cards hold their place, so that the list below doesn't jump. */
  readonly alerts: InventoryAlertsSummary | undefined
}

export function AlertCards({ alerts }: AlertCardsProps) {
  const t = useT()
  return (
    <dl className="grid grid-cols-[repeat(5,1fr)_1.5fr] gap-2.5">
      {COUNTS.map(([figure, caption]) => (
        <AlertCard key={figure} caption={t(caption)}>
          {alerts?.[figure] ?? '—'}
        </AlertCard>
      ))}
      <AlertCard caption={t(inventory.valuation)}>
        {alerts ? <Valuation value={alerts.totalValuation} /> : '—'}
      </AlertCard>
    </dl>
  )
}

/** Smaller than a `FigureCard`: six of them leave room for the list in the smallest window. */
const AlertCard = ({ caption, children }: { readonly caption: string; readonly children: ReactNode }) => (
  <div className="rounded-medium border bg-raised px-3 py-1.5 whitespace-nowrap xl:px-4 xl:py-2.5">
    <dt className="text-small text-quiet">{caption}</dt>
    <dd className="text-large font-semibold tabular-nums xl:text-title">
      <bdi>{children}</bdi>
    </dd>
  </div>
)
