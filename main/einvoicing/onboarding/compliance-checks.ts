/*
 * Builds sample documents from the shop's own seller details, sends them to the gateway through
 * the manager and turns the answers into verdicts. An unknown device or a missing VAT number ends
 * the run before anything is sent, with an empty result list. After that a failed sample doesn't
 * stop the others, and the run succeeds if none of them failed. The database is only read here, so
 * journaling the verdicts is left to the caller.
 */
import { randomUUID } from 'node:crypto'
import type { ZatcaComplianceResult } from '#contract/zatca-onboarding.ts'
import {
  errorListOf,
  errorText,
  type Invoice,
  type InvoiceParty,
  type ValidationResults,
} from '#main/einvoice/index.ts'
import { isoNow, nowMs, type Reader } from '#main/runtime/index.ts'
import { findConfig } from '../devices/configuration.ts'
import { loadDevice } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { DEVICE_NOT_FOUND, failed, type Operation } from '../devices/operation.ts'
import { enabledKinds } from '../issuance/enabled-kinds.ts'
import { mapSaleToInvoice } from '../issuance/map-sale.ts'
import { buildZatcaSeller } from '../issuance/parties.ts'

const NUMBER_LETTERS = { standard: 'B', simplified: 'S' } as const

/**
 * The invoice comes first because both notes refer to its number. The names become part of the
 * labels in the results, the journal and the error text.
 */
const DOCUMENTS = [
  { name: 'invoice', code: '388', kind: 'sale', reason: null },
  { name: 'credit note', code: '381', kind: 'return', reason: 'Returned goods' },
  // no reason of its own: it gets the usual one, and no note
  { name: 'debit note', code: '383', kind: 'debit', reason: null },
] as const

/**
 * The verdicts are there in both cases, so a caller may use them before it looks at success.
 */
type ComplianceRun = { readonly results: readonly ZatcaComplianceResult[] } & (
  | { readonly success: true }
  | { readonly success: false; readonly error: string }
)

/** Has the gateway check a sample of each kind of document that the device declared, also after one has failed. */
export async function runComplianceChecks(
  db: Reader,
  manager: Pick<ZatcaManager, 'checkCompliance'>,
  deviceId: string,
): Promise<ComplianceRun> {
  const device = loadDevice(db, deviceId)
  if (!device) return { ...DEVICE_NOT_FOUND, results: [] }
  const config = findConfig(db, device.environment)
  if (!config?.vatNumber) return { ...failed('ZATCA settings are missing the VAT number'), results: [] }
  const seller = buildZatcaSeller(db, config)

  const results: ZatcaComplianceResult[] = []
  for (const invoiceKind of enabledKinds(config.invoiceTypes)) {
    // Taken once for each kind, so that the notes can name the invoice sent before them. With the
    // clock at 1800000000000 the standard invoice is CMP-B-1800000000000-388, and its credit note
    // ends in -381 and points back to the -388.
    const baseNumber = `CMP-${NUMBER_LETTERS[invoiceKind]}-${nowMs()}`
    for (const document of DOCUMENTS) {
      const sample = sampleInvoice(document, baseNumber, seller, invoiceKind === 'simplified')
      // Sent one after another, which keeps the verdicts in sending order. An unsuccessful
      // operation becomes a failed verdict, but an exception would end the run.
      const verdict = verdictOf(await manager.checkCompliance(deviceId, sample))
      results.push({ label: `${invoiceKind} ${document.name}`, ...verdict })
    }
  }
  const failures = results.filter(({ passed }) => !passed)
  // Two errors on one sample read "standard invoice: BR-1: wrong; also wrong", and a bar separates
  // it from the next sample.
  const error = failures.map(({ label, errors }) => `${label}: ${errors.join('; ')}`).join(' | ')
  return failures.length > 0 ? { success: false, results, error } : { success: true, results }
}

/** Mapped like a real sale, so that passing says something about the shop's own invoices. */
function sampleInvoice(
  { code, kind, reason }: (typeof DOCUMENTS)[number],
  baseNumber: string,
  seller: InvoiceParty,
  isSimplified: boolean,
): Invoice {
  // The amounts have to agree with the rate: 15% (1500 basis points) of 100.00 is 15.00, and the
  // total of 115.00 includes it.
  const taxCents = 1500
  const totalCents = 11_500
  // Samples get icv 0 and a fresh uuid instead of values from the device's own sequence. The
  // invoice is given its own number as the original one, as the notes are.
  return mapSaleToInvoice(
    {
      invoiceNumber: `${baseNumber}-${code}`,
      kind,
      completedAt: isoNow(),
      taxCents,
      totalCents,
      lines: [
        {
          productName: 'Compliance sample',
          quantity: 1,
          taxRateBps: 1500,
          taxCents,
          lineTotalCents: totalCents,
        },
      ],
      originalInvoiceNumber: `${baseNumber}-388`,
      returnReason: reason,
      customer: { name: 'Compliance Test Buyer', vatNumber: '300000000000003' },
      seller,
      uuid: randomUUID(),
      icv: 0,
      pih: '',
    },
    isSimplified,
  )
}

/** A document with only warnings passes. */
export function verdictOf(checked: Operation<ValidationResults>): Omit<ZatcaComplianceResult, 'label'> {
  // The fallback also replaces an empty error text, so a failed request has something to show.
  if (!checked.success)
    return { passed: false, errors: [checked.error || 'compliance check failed'], warnings: [] }
  const errors = messagesIn(checked.data, 'errorMessages')
  const warnings = messagesIn(checked.data, 'warningMessages')
  // Both tests are needed: a PASS status with listed errors fails, and so does an ERROR status
  // with an empty list.
  return { passed: errors.length === 0 && checked.data.status !== 'ERROR', errors, warnings }
}

/** The gateway's lists are unchecked: they may be missing, or hold anything. */
const messagesIn = (results: ValidationResults, list: keyof ValidationResults): string[] =>
  (errorListOf(results, list) ?? []).map(errorText)
