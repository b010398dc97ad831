/*
 * Lays out the dashboard page: today's figures, the sales trend, the balances and the top lists,
 * all taken from one summary request. The charts' code is asked for at the same time, so that
 * neither waits for the other. Until there is a summary the page shows a busy line or the error,
 * while the header and the workspace details are there throughout.
 */
import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { dashboard } from './dashboard-labels.ts'
import { BalanceCards, TodayCards } from './metric-cards.tsx'
import { TopCashiers, TopProducts } from './top-lists.tsx'
import { loadCharts, Trends } from './trends.tsx'
import { WorkspaceContext } from './workspace-context.tsx'

/**
 * Outside the component because it uses nothing from it. The trend covers 7 days.
 */
const loadSummary = () => ipcClient.dashboard.summary({ trendDays: 7 })

interface DashboardShellPageProps {
  readonly user: AuthenticatedUser
  readonly database: DatabaseStatus
  readonly version: string
}

/** How the day is going. The figures stay in place while they are loaded again, and when that fails. */
export function DashboardShellPage({ user, database, version }: DashboardShellPageProps) {
  const t = useT()
  // The direction is there as a dependency: when it changes with the language, the summary is
  // requested again.
  const request = useRequest(loadSummary, [useDirection()])
  // `void` drops the promise, as an effect may return nothing but a cleanup function. The empty
  // list runs this on mount, not on each refresh.
  useEffect(() => void loadCharts(), []) // while the service adds up the figures
  // The summary is checked before `isBusy` below, so figures already loaded stay during a refresh,
  // and an error appears above them. If the first load fails, the alert stands without any
  // figures.
  const { value: summary, error, isBusy } = request
  return (
    <Page>
      <PageHeader
        overline={t(dashboard.businessOverview)}
        title={t(dashboard.title)}
        description={t(dashboard.subtitle)}
      >
        <RefreshButton request={request} />
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      {summary ? (
        <>
          <TodayCards summary={summary} />
          <Trends days={summary.salesTrend} />
          <BalanceCards summary={summary} />
          <div className="grid gap-3 md:grid-cols-2">
            <TopProducts products={summary.topProducts} />
            <TopCashiers cashiers={summary.topCashiers} />
          </div>
        </>
      ) : (
        isBusy && (
          // as high as the window, so that nothing in view moves when the figures come
          <div className="min-h-window pt-16">
            <BusyLine className="late h-auto!">{t(dashboard.loading)}</BusyLine>
          </div>
        )
      )}
      <WorkspaceContext user={user} database={database} version={version} />
    </Page>
  )
}
