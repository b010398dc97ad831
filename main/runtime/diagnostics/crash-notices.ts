import { recordDiagnostic } from './diagnostic-log.ts'
import { recordError } from './record-error.ts'

const recordUncaught = (error: unknown, origin: string): unknown => recordError(`runtime.${origin}`, error)

/** Logs uncaught failures without changing how the process ends. */
export function recordUncaughtFailures(): void {
  if (!process.listeners('uncaughtExceptionMonitor').includes(recordUncaught))
    process.on('uncaughtExceptionMonitor', recordUncaught)
}

/** Logs a crash of the page's renderer process or of the browser. */
export function recordWindowCrash(crashed: 'page' | 'browser', reason: string, exitCode: number): void {
  const [scope, name] =
    crashed === 'page'
      ? ['runtime.renderer', 'Renderer exited:']
      : ['runtime.child', 'Child exited: browser,']
  recordDiagnostic('error', scope, `${name} ${reason}, code ${exitCode}`)
}
