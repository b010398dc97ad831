/*
 * Brings the rows that tracks share from one database into another by running a list of copy
 * functions in order.
 */
import type { BusinessTrack } from '#contract/business-track.ts'
import { copyCompanyProfile } from '#main/documents/index.ts'
import { copyDevices, copySeller } from '#main/einvoicing/index.ts'
import { type Db, type Reader, recordDiagnostic } from '#main/runtime/index.ts'
import { copyBranch, copyInvoiceNumbers, copySystemSettings } from '#main/settings/index.ts'

/** The rows that all tracks of a shop share, in foreign-key order. */
const SHARED_ROWS = [
  ['company', copyCompanyProfile],
  ['tax', copySystemSettings],
  ['zatca-config', copySeller],
  ['branch', copyBranch],
  ['zatca-device', copyDevices],
  ['invoice-number', copyInvoiceNumbers],
] as const

/** Copies the shared rows in one transaction. */
export function copySharedRows(source: Reader, target: Db, track: BusinessTrack): void {
  // The filter runs each copy for its effect and keeps those that report a change for the log. If
  // one throws, the transaction takes back the earlier ones too.
  const copied = target.transaction(tx => SHARED_ROWS.filter(([, copy]) => copy(source, tx, track)))
  const labels = copied.map(([label]) => label)
  recordDiagnostic('info', 'database', `shared rows into ${track}: ${labels.join(', ') || 'none'}`)
}
