import { and, eq, min } from 'drizzle-orm'
import type { InvoiceKind } from '#contract/sales.ts'
import { nowMs, type Reader } from '#main/runtime/index.ts'
import { findConfig } from '../devices/configuration.ts'
import { getActiveDevice } from '../devices/device-records.ts'
import { enabledKinds } from '../issuance/enabled-kinds.ts'
import { zatcaCertificates } from '../tables.ts'

/** A younger sale may still be in its own first processing. */
const LEFT_ALONE_MS = 2 * 60_000

/** The sales that must have an e-invoice: those of these kinds, completed in this time, both ends included. */
export interface DueSales {
  readonly kinds: readonly InvoiceKind[]
  readonly from: string
  readonly until: string
}

/** Undefined while the shop issues no e-invoices. */
export function dueSales(db: Reader): DueSales | undefined {
  const device = getActiveDevice(db)
  const config = device && findConfig(db, device.environment)
  const from = device && firstCertifiedAt(db, device.id)
  if (!config?.isEnabled || !from) return undefined
  return {
    kinds: enabledKinds(config.invoiceTypes),
    from,
    until: new Date(nowMs() - LEFT_ALONE_MS).toISOString(),
  }
}

/** The first production certificate, not the active one: a renewal must not hide the sales before it. */
const firstCertifiedAt = (db: Reader, deviceId: string) =>
  db
    .select({ createdAt: min(zatcaCertificates.createdAt) })
    .from(zatcaCertificates)
    .where(and(eq(zatcaCertificates.deviceId, deviceId), eq(zatcaCertificates.type, 'production')))
    .get()?.createdAt
