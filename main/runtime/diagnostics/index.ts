export { attempt } from './attempt.ts'
export { recordWindowCrash } from './crash-notices.ts'
export type { RegisteredDevice } from './delivery.ts'
export {
  currentDiagnosticContext,
  type DiagnosticContext,
  withDiagnosticContext,
} from './diagnostic-context.ts'
export { type DiagnosticDetail, getDiagnostics, recordDiagnostic } from './diagnostic-log.ts'
export { type DiagnosticsOptions, initializeDiagnosticsRuntime } from './diagnostics-runtime.ts'
export { initializeLogger } from './initialize-logger.ts'
export { recordError } from './record-error.ts'
export { recordZatcaTrace } from './record-zatca-trace.ts'
export { redactSecrets } from './redact-secrets.ts'
export { registerReportHandler } from './report-handler.ts'
