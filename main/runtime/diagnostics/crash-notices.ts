import { recordDiagnostic } from './diagnostic-log.ts'
import { recordError } from './record-error.ts'

const recordUncaught = (error: unknown, origin: string): unknown => recordError(`runtime.${origin}`, error)

/** Records what nothing has caught. The process ends as it would have without this. */
export function recordUncaughtFailures(): void {
  if (!process.listeners('uncaughtExceptionMonitor').includes(recordUncaught))
    process.on('uncaughtExceptionMonitor', recordUncaught)
}

/** The process that draws the screens went away. */
export function recordRendererExit(reason: string, exitCode: number): void {
  recordDiagnostic('error', 'runtime.renderer', `Renderer exited: ${reason}, code ${exitCode}`)
}

/** Another process of the desktop host went away. */
export function recordChildExit(type: string, reason: string, exitCode: number): void {
  recordDiagnostic('error', 'runtime.child', `Child exited: ${type}, ${reason}, code ${exitCode}`)
}
