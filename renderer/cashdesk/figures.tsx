import type { ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Fact } from '#renderer/ui/fact.tsx'
import { FigureCard } from '#renderer/ui/figure-card.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'

/** A dash while the shift or session is still open. */
export const closingMoney = (amount: number | null): string => (amount === null ? '—' : formatMoney(amount))

/** Counted less expected: red when cash is short, amber when it is over. */
export const Difference = ({ amount }: { readonly amount: number | null }) => (
  <bdi dir="ltr" className={amount ? (amount < 0 ? 'text-bad' : 'text-warn') : undefined}>
    {closingMoney(amount)}
  </bdi>
)

export function StatusBadge({ status }: { readonly status: 'open' | 'closed' }) {
  const t = useT()
  return <Badge tone={status === 'open' ? 'good' : 'neutral'}>{t(common[status])}</Badge>
}

interface FiguresProps<Value> {
  readonly figures: readonly (readonly [label: Label, value: Value])[]
}

/** Cards of equal width; one with a long amount grows. */
export function FigureCards({ figures }: FiguresProps<string>) {
  const t = useT()
  return (
    <div className="flex flex-wrap gap-3 *:flex-1">
      {figures.map(([label, value]) => (
        <FigureCard key={label.en} label={t(label)} value={value} />
      ))}
    </div>
  )
}

/** The figures within a card or a dialog. */
export function FigureList({ figures, className }: FiguresProps<ReactNode> & { readonly className: string }) {
  const t = useT()
  return (
    <dl className={classes('grid gap-4 max-sm:grid-cols-2', className)}>
      {figures.map(([label, value]) => (
        <Fact key={label.en} label={t(label)}>
          <bdi className="text-large font-semibold tabular-nums">{value}</bdi>
        </Fact>
      ))}
    </dl>
  )
}
