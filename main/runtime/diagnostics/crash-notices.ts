import { recordDiagnostic } from './diagnostic-log.ts'
import { recordError } from './record-error.ts'

const recordUncaught = (error: unknown, origin: string): unknown => recordError(`runtime.${origin}`, error)

/** Records what nothing has caught. The process ends as it would have without this. */
export function recordUncaughtFailures(): void {
  if (!process.listeners('uncaughtExceptionMonitor').includes(recordUncaught))
    process.on('uncaughtExceptionMonitor', recordUncaught)
}

/** The process that draws the screens went away, or the browser that shows them. */
export function recordWindowCrash(crashed: 'page' | 'browser', reason: string, exitCode: number): void {
  const [scope, name] =
    crashed === 'page'
      ? ['runtime.renderer', 'Renderer exited:']
      : ['runtime.child', 'Child exited: browser,']
  recordDiagnostic('error', scope, `${name} ${reason}, code ${exitCode}`)
}
