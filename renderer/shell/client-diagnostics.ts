const WINDOW_MS = 60_000
const REPORTS_IN_WINDOW = 20
const MESSAGE_LIMIT = 1600
const STACK_LIMIT = 2400

let windowStart = performance.now()
let reports = 0

/** Sends a page error to the service's log, rate-limited to `REPORTS_IN_WINDOW` a minute. */
export function reportClientError(kind: 'error' | 'rejection' | 'resource' | 'react', error: unknown): void {
  const now = performance.now()
  if (now - windowStart > WINDOW_MS) {
    windowStart = now
    reports = 0
  }
  reports++
  if (reports > REPORTS_IN_WINDOW) return
  const report = { kind, message: messageOf(error).slice(0, MESSAGE_LIMIT), stack: framesOf(error) }
  // ignore a failed report: its unhandled rejection would trigger another
  globalThis.desktopApi?.diagnostics.report(report).catch(() => undefined)
}

function messageOf(error: unknown): string {
  if (error instanceof Error) return error.message
  return typeof error === 'string' ? error : 'Uncaught client error'
}

function framesOf(error: unknown): string | undefined {
  if (!(error instanceof Error)) return undefined
  const frames = error.stack?.split('\n').filter(line => /^\s+at /.test(line))
  return frames?.join('\n').slice(0, STACK_LIMIT)
}

/** Reports uncaught errors, unhandled rejections and failed resource loads. */
export function installClientDiagnostics(page: EventTarget = window): void {
  // resource load errors don't bubble, so listen in the capture phase
  page.addEventListener('error', reportErrorEvent, { capture: true })
  page.addEventListener('unhandledrejection', event => {
    reportClientError('rejection', (event as PromiseRejectionEvent).reason) // typed as a plain `Event`
  })
}

function reportErrorEvent(event: Event): void {
  if (event instanceof ErrorEvent) reportClientError('error', event.error ?? event.message)
  else reportClientError('resource', 'A required client resource failed to load')
}
