import type { ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { classes } from '#renderer/ui/classes.ts'

interface LargeAmountProps {
  readonly label: string
  readonly amount: number
  readonly className?: string
  /** Stands between label and amount. */
  readonly children?: ReactNode
}

/** An amount that the cashier reads at a glance: the total due, the change. */
export const LargeAmount = ({ label, amount, className, children }: LargeAmountProps) => (
  <p className={classes('flex flex-wrap items-center justify-between gap-x-3 font-semibold', className)}>
    <span className="text-large">{label}</span>
    {children}
    <output aria-label={label} dir="ltr" className="text-figure tabular-nums">
      {formatMoney(amount)}
    </output>
  </p>
)
