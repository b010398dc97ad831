/*
 * Shows four figure cards above a list of accounts: three counts and the outstanding amount. The
 * caller supplies the numbers, which may arrive at different times.
 */
import { formatMoney } from '#common/format-money.ts'
import { common } from './common-labels.ts'
import { FigureCard } from './figure-card.tsx'
import { type Label, useT } from './language.ts'

interface AccountFiguresProps {
  /**
   * A count of 0 is shown as 0; only a missing one becomes a dash. The English label is also the
   * React key, so the three counts need different ones.
   */
  readonly all: readonly [label: Label, count: number | undefined]
  readonly withBalance: readonly [label: Label, count: number | undefined]
  /**
   * Feeds two cards, the active count and the total, so both show dashes until it arrives.
   */
  readonly report: { readonly activeCount: number; readonly totalOutstanding: number } | undefined
}

/** About all customers or suppliers, whatever the search. Dashes until they arrive, so that the page doesn't jump. */
export function AccountFigures({ all, withBalance, report }: AccountFiguresProps) {
  const t = useT()
  return (
    <div className="grid grid-cols-2 gap-3 sm:grid-cols-[1fr_1fr_1.2fr_1.6fr]">
      {[all, [common.active, report?.activeCount] as const, withBalance].map(([label, count]) => (
        <FigureCard key={label.en} label={t(label)} value={String(count ?? '—')} />
      ))}
      <FigureCard label={t(common.outstanding)} value={report ? formatMoney(report.totalOutstanding) : '—'} />
    </div>
  )
}
