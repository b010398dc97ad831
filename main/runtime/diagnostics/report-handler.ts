import { z } from 'zod'
import { runtimeChannels } from '#contract/runtime.ts'
import type { RequestRouter } from '../requests/request-router.ts'
import { nowMs } from '../time/clock.ts'
import { recordDiagnostic } from './diagnostic-log.ts'

const WINDOW_MS = 60_000
const REPORTS_IN_WINDOW = 30

const reportSchema = z.object({
  // "view" is what older pages call "react"
  kind: z.enum(['error', 'rejection', 'resource', 'react', 'view']),
  message: z.string().max(1600),
  stack: z.string().optional().catch(undefined),
})

/** Logs the failures that the screens report, with a limit per minute. */
export function registerReportHandler(router: RequestRouter): void {
  let windowStart = 0
  let reports = 0
  router.handle(runtimeChannels.diagnosticsReport.channel, ({ payload }) => {
    if (nowMs() - windowStart > WINDOW_MS) {
      windowStart = nowMs()
      reports = 0
    }
    reports++
    const report = reportSchema.safeParse(payload)
    if (reports > REPORTS_IN_WINDOW || !report.success) return { ok: false }
    const { kind, message, stack } = report.data
    recordDiagnostic('error', `renderer.${kind}`, message, { source: 'renderer', outcome: 'failed', stack })
    return { ok: true }
  })
}
