/*
 * Turns a completed sale into a stored e-invoice record, or into an outcome that says why there is
 * none. An existing record is returned first; otherwise the sale has to pass the checks on device,
 * configuration and chain before it is mapped, validated, signed and stored. A validation or
 * signing failure goes to persistLocalFailure, while a sale that fails a check gets no record at
 * all. The look-up and the insert are separate steps, which is why calls must hold the lock.
 */
import { randomUUID } from 'node:crypto'
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import type { ZatcaProcessingOutcome } from '#contract/zatca-status.ts'
import { validateInvoice } from '#main/einvoice/index.ts'
import { attempt, type Db, findRow, recordZatcaTrace } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { findConfig } from '../devices/configuration.ts'
import { getActiveDevice } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { enabledKinds } from './enabled-kinds.ts'
import {
  findRecordOfSale,
  type InvoiceRecord,
  insertFailedRecord,
  insertSignedRecord,
  type MappedSale,
} from './invoice-records.ts'
import { mapSaleToInvoice } from './map-sale.ts'
import { handled, notHandled } from './outcome.ts'
import { buildZatcaSeller } from './parties.ts'
import { saleToIssue } from './sale-to-issue.ts'
import { shortHash } from './short-hash.ts'

/** The sale's record, or why there is nothing to send. */
type Issued = { readonly record: InvoiceRecord } | { readonly outcome: ZatcaProcessingOutcome }

/** Gives a completed sale its one e-invoice, unless it has it. Run it only inside the issuance lock. */
export async function issueInvoice(db: Db, manager: ZatcaManager, saleId: string): Promise<Issued> {
  const row = findRow(db, sales, saleId)
  if (!row) return { outcome: notHandled('sale_not_found') }
  if (row.status !== 'completed') return { outcome: notHandled('sale_not_completed') }
  // Looked up before the device and the settings, so a sale that has its record keeps its uuid and
  // counter value even if the device has been replaced or ZATCA switched off since.
  const record = findRecordOfSale(db, saleId)
  if (record) {
    const { icv, uuid } = record
    recordZatcaTrace('ZATCA_MAPPING', { saleId, mode: 'retry_existing', icv, uuid: shortHash(uuid) })
    return { record }
  }

  const device = getActiveDevice(db)
  if (!device) return skip({ saleId, reason: 'no_active_device' })
  const deviceId = device.id
  const config = findConfig(db, device.environment)
  if (!config?.isEnabled) return skip({ saleId, reason: 'zatca_disabled' })
  if (!SAUDI_VAT_REGEX.test(config.vatNumber)) return skip({ saleId, reason: 'vat_not_configured' })
  if (!manager.hasProductionCredentials(deviceId)) return skip({ saleId, deviceId, reason: 'not_onboarded' })
  // The link is read here but used for signing only later, so the lock has to span both.
  const link = manager.nextInChain(deviceId)
  if (!link) return { outcome: notHandled('device_not_found') }
  // A sale without a stored kind counts as simplified, and is skipped as "simplified_not_enabled"
  // if that kind is off.
  const kind = row.invoiceKind ?? 'simplified'
  if (!enabledKinds(config.invoiceTypes).includes(kind))
    return skip({ saleId, reason: `${kind}_not_enabled` })

  const sale = saleToIssue(db, row)
  const seller = buildZatcaSeller(db, config)
  const invoice = mapSaleToInvoice({ ...sale, ...link, seller, uuid: randomUUID() }, kind === 'simplified')
  return signAndStore(db, manager, { sale, deviceId, invoice })
}

function skip(fields: { saleId: string; deviceId?: string; reason: string }): Issued {
  recordZatcaTrace('ZATCA_SKIP', fields)
  return { outcome: notHandled(fields.reason) }
}

async function signAndStore(db: Db, manager: ZatcaManager, mapped: MappedSale): Promise<Issued> {
  const { sale, deviceId, invoice } = mapped
  const saleId = sale.id
  const place = { uuid: shortHash(invoice.uuid), icv: invoice.invoiceCounterValue }
  recordZatcaTrace('ZATCA_MAPPING', { saleId, deviceId, ...place, subtype: invoice.invoiceSubType })

  // Validation comes before signing, so an invoice with errors never reaches the manager; its
  // messages become the reason of the failed record.
  const errors = validateInvoice(invoice)
  if (errors.length > 0) {
    recordZatcaTrace('ZATCA_PREPARE', { saleId, valid: false, errors: errors.length })
    return persistLocalFailure(db, mapped, errors.join(' | '))
  }
  recordZatcaTrace('ZATCA_PREPARE', { saleId, valid: true, ...place })

  // The record is inserted through the tx that the manager hands over, not through db, so it
  // belongs to the manager's own write.
  const stored = await manager.signAndRecord(deviceId, invoice, (tx, signed) => ({
    record: insertSignedRecord(tx, mapped, signed),
    qrLen: signed.qrTlvBase64.length,
  }))
  if (!stored.success) {
    recordZatcaTrace('ZATCA_SIGN', { saleId, ok: false })
    return persistLocalFailure(db, mapped, stored.error || 'sign_failed')
  }
  const { record, qrLen } = stored.data
  recordZatcaTrace('ZATCA_SIGN', { saleId, ok: true, hash: shortHash(record.xmlHash), qrLen })
  return { record }
}

function persistLocalFailure(db: Db, mapped: MappedSale, reason: string): Issued {
  // The result of the insert is not looked at: the caller gets "failed" under the sale's id either
  // way.
  attempt('zatca-pos-persist', () => db.transaction(tx => insertFailedRecord(tx, mapped, reason)))
  return { outcome: handled({ id: mapped.sale.id, icv: mapped.invoice.invoiceCounterValue }, 'failed') }
}
