/*
 * Draws the two trend charts, sales as an area and orders as bars, on top of recharts. Both take
 * the same props and share two helpers: one makes the chart's own props, with the days relabelled,
 * and the other makes the grid, axes and tooltip from a series name and a number format. The
 * module is loaded on demand by `loadCharts`, so importing it statically elsewhere would pull
 * recharts in early.
 */
import {
  Area,
  AreaChart,
  Bar,
  BarChart,
  CartesianGrid,
  Tooltip,
  type TooltipContentProps,
  XAxis,
  YAxis,
} from 'recharts'
import { formatMoney } from '#common/format-money.ts'
import { type Label, useDirection, useT } from '#renderer/ui/language.ts'
import { dashboard } from './dashboard-labels.ts'
import { isEmpty, type TrendDay } from './trends.tsx'

interface TrendChartProps {
  readonly label: string
  readonly days: readonly TrendDay[]
}

/** The day without its year: 12-31. */
const withLabels = (days: readonly TrendDay[]) => days.map(day => ({ ...day, label: day.date.slice(5) }))

/**
 * Two labels meet here: the prop names the whole chart for screen readers, while each entry of
 * `data` gets its own `label`, the short day that the X axis reads.
 */
const chart = ({ label, days }: TrendChartProps) => ({
  responsive: true,
  style: { width: '100%', height: '100%' },
  margin: { top: 8, right: 8, bottom: 0, left: 8 },
  data: withLabels(days),
  'aria-label': label,
})

export const SalesChart = (props: TrendChartProps) => (
  <AreaChart {...chart(props)}>
    {scale(props.days, dashboard.netSales, formatMoney)}
    <Area
      type="monotone"
      dataKey="netSales"
      stroke="var(--accent)"
      strokeWidth={2}
      fill="var(--accent-soft)"
      isAnimationActive={false}
    />
  </AreaChart>
)

/**
 * Order counts need no currency, so `String` is the format: 12 shows as "12".
 */
export const OrdersChart = (props: TrendChartProps) => (
  <BarChart {...chart(props)}>
    {scale(props.days, dashboard.orders, String)}
    <Bar
      dataKey="orderCount"
      fill="var(--accent)"
      radius={[4, 4, 0, 0]}
      maxBarSize={36}
      isAnimationActive={false}
    />
  </BarChart>
)

/** Without lines and tick marks. `interval: 0` shows every label, which spares measuring them. */
const AXIS = { axisLine: false, tickLine: false, tick: { fill: 'var(--quiet)' }, interval: 0 } as const

/** The axis of a chart without sales shows only its zero. */
const BASE_LINE = { domain: [0, 1], ticks: [0] }

/**
 * Called as a function, not rendered as a component, so it must not use hooks. For days without
 * sales `BASE_LINE` fixes the Y axis to 0–1 with a single tick at 0; otherwise the spread of
 * `false` adds nothing and recharts picks the range.
 */
const scale = (days: readonly TrendDay[], name: Label, format: (value: number) => string) => (
  <>
    <CartesianGrid syncWithTicks vertical={false} strokeDasharray="3 3" stroke="var(--line)" />
    <XAxis {...AXIS} dataKey="label" height={24} scale="band" />
    <YAxis {...AXIS} width="auto" allowDecimals={false} {...(isEmpty(days) && BASE_LINE)} />
    <Tooltip
      animationDuration={120}
      cursor={{ fill: 'var(--sunken)', stroke: 'none' }}
      content={hint => <DayHint {...hint} name={name} format={format} />}
    />
  </>
)

interface DayHintProps extends TooltipContentProps {
  readonly name: Label
  readonly format: (value: number) => string
}

/** Follows the mouse and the arrow keys; screen readers announce it. */
function DayHint({ active, label, payload, name, format }: DayHintProps) {
  const t = useT()
  // The `status` element stays when the hint is inactive and only its content goes, because screen
  // readers announce changes inside a region that already exists. It sets its own direction since
  // `Trends` puts the charts in a left-to-right box. Each chart has one series, so `payload[0]` is
  // the day's figure.
  return (
    <div
      role="status"
      dir={useDirection()}
      className="rounded-small bg-ink px-2.5 py-1.5 whitespace-nowrap text-surface tabular-nums shadow-high"
    >
      {active && (
        <>
          <p>
            <bdi>{label}</bdi>
          </p>
          <p>
            {t(name)} <bdi className="font-semibold">{format(Number(payload[0]?.value))}</bdi>
          </p>
        </>
      )}
    </div>
  )
}
