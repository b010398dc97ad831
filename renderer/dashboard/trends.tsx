/*
 * Shows the sales and orders trends as two cards, whose headings stand at once while the charts
 * arrive later. The chart module is fetched by a dynamic import after the first render and kept in
 * state; until then each card holds an empty box of fixed height, so nothing jumps when the chart
 * appears.
 */
import { ChartColumn, ChartLine } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { DashboardSummary } from '#contract/dashboard.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { dashboard } from './dashboard-labels.ts'

/**
 * Repeated calls are cheap: once the module has loaded, `import()` resolves to the same one.
 */
export const loadCharts = () => import('./trend-charts.tsx')

export type TrendDay = DashboardSummary['salesTrend'][number]

/** No sale and no return in all these days. */
export const isEmpty = (days: readonly TrendDay[]): boolean =>
  days.every(({ orderCount, netSales }) => orderCount === 0 && netSales === 0)

export function Trends({ days }: { readonly days: readonly TrendDay[] }) {
  const t = useT()
  const [charts, setCharts] = useState<Awaited<ReturnType<typeof loadCharts>>>()
  // not with `lazy`: React would hold them back for 300 ms after the figures
  useEffect(() => void loadCharts().then(setCharts), [])
  // Both chart components are undefined until the module is in, which the `Chart &&` below relies
  // on. The English label serves as key because it stays the same when the language changes.
  const trends = [
    [dashboard.salesTrend7d, charts?.SalesChart, ChartLine],
    [dashboard.ordersTrend7d, charts?.OrdersChart, ChartColumn],
  ] as const
  return (
    <div className="grid gap-3 md:grid-cols-2">
      {trends.map(([label, Chart, Icon]) => (
        <Card key={label.en}>
          <h2 className="px-4 pt-3 font-semibold">{t(label)}</h2>
          <div dir="ltr" className="relative h-52 px-2 pt-1 pb-3 text-tiny">
            {Chart && <Chart label={t(label)} days={days} />}
            {isEmpty(days) && (
              <p
                dir="auto"
                className="pointer-events-none absolute inset-x-4 top-4 bottom-16 flex flex-col items-center justify-center gap-2 text-body text-quiet"
              >
                <Icon className="size-6" aria-hidden />
                {t(dashboard.noSalesToday)}
              </p>
            )}
          </div>
        </Card>
      ))}
    </div>
  )
}
