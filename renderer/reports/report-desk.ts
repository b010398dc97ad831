/*
 * Holds the state of the reports page in a store: the chosen report, its period and the outcome of
 * the latest run. choose starts a run at once, while setPeriod just changes the dates. A run turns
 * the local period into a query, hands it to the given loader, waits up to the time limit and
 * stores either content or a problem. latestRun numbers the runs, so that an older answer can't
 * replace a newer one.
 */
import type { ReactNode } from 'react'
import { createStore } from 'zustand/vanilla'
import { refusal } from '#contract/domain-error.ts'
import { reportMessages } from '#contract/messages/report-messages.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import type { Label } from '#renderer/ui/language.ts'
import { endOfMinute, fromLocalInputValue, lastDays } from '#renderer/ui/local-time.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import type { ReportId } from './report-views.tsx'

const DAYS_AT_FIRST = 30
export const TIME_LIMIT_MS = 30_000

/** Local times, as the fields hold them. */
interface Period {
  readonly from: string
  readonly to: string
}

export interface ReportDesk extends Period {
  readonly chosen: ReportId
  /** The answer to the latest run. */
  readonly shown?: { readonly id: ReportId; readonly content: ReactNode }
  readonly problem?: Label
  readonly isLoading: boolean
  /** The latest run sent nothing, because a date was missing. */
  readonly lacksDate: boolean
  /** Runs the report that it chooses. */
  choose(report: ReportId): void
  setPeriod(change: Partial<Period>): void
  run(): Promise<void>
}

type Load = (report: ReportId, query: ReportDateRangeQuery) => Promise<ReactNode>

/** The choices of the reports page, and what came of the latest run. */
export const createReportDesk = (load: Load, mayRead: boolean) =>
  createStore<ReportDesk>()((set, get) => {
    let latestRun = 0

    return {
      chosen: 'daily-sales',
      ...lastDays(DAYS_AT_FIRST),
      isLoading: false,
      lacksDate: false,

      choose(chosen) {
        set({ chosen })
        void get().run()
      },
      setPeriod: change => set(change),
      async run() {
        if (!mayRead) return
        // Counted before the dates are checked, so a run without a date also outdates the one
        // under way.
        const run = ++latestRun
        const { chosen: id, ...period } = get()
        const query = queryOf(period)
        // Clears the old report too: after a failure, nothing from an earlier run stays on show.
        const outcome = { shown: undefined, problem: undefined, isLoading: false, lacksDate: !query }
        if (!query) return set(outcome)

        // Leaves shown alone, so the last report stays until this run ends.
        set({ isLoading: true, problem: undefined, lacksDate: false })
        const startMs = performance.now()
        // A failure becomes a value here, so run doesn't reject and its callers may drop the
        // promise.
        const answer = await inTime(load(id, query)).then(
          content => ({ shown: { id, content } }),
          failure => ({ problem: refusalLabel(failure) }),
        )
        if (run !== latestRun) return
        set({ ...outcome, ...answer })
        if ('shown' in answer)
          console.debug('[reports] loaded', id, `${Math.round(performance.now() - startMs)}ms`)
      },
    }
  })

function queryOf(period: Period): ReportDateRangeQuery | undefined {
  if (isMissing(period.from) || isMissing(period.to)) return undefined
  // The last minute counts in full: 14:05 becomes 14:05:59.999.
  const [from, to] = [fromLocalInputValue(period.from), endOfMinute(period.to)]
  return from && to ? { from, to } : undefined
}

export const isMissing = (local: string): boolean => fromLocalInputValue(local) === undefined

/** Gives up on a slow answer, which is ignored if it still comes. */
async function inTime<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const { promise: end, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => reject(refusal(reportMessages.reportTimedOut)), TIME_LIMIT_MS)
  try {
    return await Promise.race([answer, end])
  } finally {
    // Otherwise the timer of an answered run would live on until the limit.
    clearTimeout(timer)
  }
}
