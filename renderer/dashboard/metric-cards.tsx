/*
 * Draws the dashboard's figures as cards: those of today with the time they were worked out, and
 * the current balances and alerts. Both groups take their part of the same summary and lay it out
 * through a shared row and card. Amounts are formatted here, counts are shown as they come, and a
 * profit that isn't known is replaced by a notice.
 */
import { Banknote, CreditCard, Package, ShoppingCart, TrendingUp, TriangleAlert, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { DashboardSummary } from '#contract/dashboard.ts'
import { BooksBegan } from '#renderer/reports/books-began.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { dashboard } from './dashboard-labels.ts'

interface MetricCardProps {
  readonly label: string
  /**
   * Ready to show: the card formats nothing, so money must come in already formatted. It may also
   * be an element, as for the profits.
   */
  readonly value: ReactNode
  readonly icon?: ReactNode
  /** For the figure that the eye should meet first. */
  readonly isMain?: boolean
}

/**
 * The heading sets the icon's size, so callers pass bare icons. The value is isolated with `bdi`,
 * which keeps an amount's signs and digits in order within right-to-left text.
 */
const MetricCard = ({ label, value, icon, isMain }: MetricCardProps) => (
  <section
    className={classes(
      'rounded-medium border px-4 py-3',
      isMain ? 'border-transparent bg-accent-soft text-accent-text' : 'bg-raised',
    )}
  >
    <h3
      className={classes(
        'flex items-center justify-between gap-2 text-small [&_svg]:size-4 [&_svg]:shrink-0',
        !isMain && 'text-quiet',
      )}
    >
      {label}
      {icon}
    </h3>
    <p className="mt-1 text-title font-semibold tabular-nums">
      <bdi>{value}</bdi>
    </p>
  </section>
)

/**
 * Two cards to a row, four in a wider window. Today's eight cards and the four balances fill their
 * rows at both widths; a ninth card would stand alone in its row.
 */
const CardRow = ({ children }: { readonly children: ReactNode }) => (
  <div className="grid grid-cols-2 gap-3 md:grid-cols-4">{children}</div>
)

interface CardsProps {
  readonly summary: DashboardSummary
}

/**
 * The time in the header is `generatedAt` from the summary, not the time of rendering, so figures
 * kept after a failed refresh still show their true age. It is set left to right in either
 * language. The note on when the books began appears only if the summary has that date.
 */
export function TodayCards({ summary: { today, generatedAt, booksBeganAt } }: CardsProps) {
  const t = useT()
  return (
    <section className="flex flex-col gap-3">
      <header className="flex items-baseline justify-between gap-4">
        <h2 className="text-large font-semibold">{t(dashboard.today)}</h2>
        <time dateTime={generatedAt} dir="ltr" className="text-small text-quiet tabular-nums">
          {formatDateTime(generatedAt)}
        </time>
      </header>
      <CardRow>
        <MetricCard
          isMain
          label={t(dashboard.netSales)}
          value={formatMoney(today.netSales)}
          icon={<ShoppingCart />}
        />
        <MetricCard label={t(dashboard.orders)} value={today.orderCount} icon={<TrendingUp />} />
        <MetricCard
          label={t(dashboard.grossProfit)}
          value={<Profit amount={today.grossProfit} />}
          icon={<TrendingUp />}
        />
        <MetricCard
          label={t(dashboard.netIncome)}
          value={<Profit amount={today.profit} />}
          icon={<TrendingUp />}
        />
        <MetricCard label={t(common.returns)} value={today.returnCount} icon={<TriangleAlert />} />
        <MetricCard label={t(dashboard.cashSales)} value={formatMoney(today.cashSales)} icon={<Banknote />} />
        <MetricCard
          label={t(dashboard.cardSales)}
          value={formatMoney(today.cardSales)}
          icon={<CreditCard />}
        />
        <MetricCard
          label={t(dashboard.creditSales)}
          value={formatMoney(today.creditSales)}
          icon={<CreditCard />}
        />
      </CardRow>
      {booksBeganAt && <BooksBegan at={booksBeganAt} />}
    </section>
  )
}

/**
 * Debts are amounts and go through `formatMoney`; the low-stock and expiring figures are counts
 * and must not. These stand apart from `TodayCards` because the page puts the trend between the
 * two.
 */
export function BalanceCards({ summary: { balances, alerts } }: CardsProps) {
  const t = useT()
  return (
    <CardRow>
      <MetricCard
        label={t(dashboard.customerDebt)}
        value={formatMoney(balances.customerDebt)}
        icon={<Users />}
      />
      <MetricCard
        label={t(dashboard.supplierDebt)}
        value={formatMoney(balances.supplierDebt)}
        icon={<Users />}
      />
      <MetricCard label={t(dashboard.lowStockItems)} value={alerts.lowStockCount} icon={<Package />} />
      <MetricCard
        label={t(dashboard.expiringProducts)}
        value={alerts.expiringProductCount}
        icon={<TriangleAlert />}
      />
    </CardRow>
  )
}

/**
 * Tells an unknown profit from a profit of zero. The check is on the type, so 0 and a loss are
 * formatted as money, while null and undefined give the notice that costs need a review. A
 * truthiness check would show that notice on a day with a profit of exactly 0.
 */
function Profit({ amount }: { readonly amount: number | null | undefined }) {
  const t = useT()
  if (typeof amount === 'number') return formatMoney(amount)
  return <span className="text-body font-medium text-warn">{t(dashboard.costReviewRequired)}</span>
}
