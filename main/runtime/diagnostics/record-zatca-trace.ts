import type { DiagnosticEntry } from '#contract/runtime.ts'
import { recordDiagnostic } from './diagnostic-log.ts'

/** Logs one step of sending an invoice to the tax authority, with its values as `name=value`. */
export function recordZatcaTrace(stage: string, fields: Readonly<Record<string, unknown>>): DiagnosticEntry {
  const values = Object.entries(fields).map(([name, value]) => `${name}=${value ?? null}`)
  return recordDiagnostic('info', 'zatca-trace', [stage, ...values].join(' '))
}
