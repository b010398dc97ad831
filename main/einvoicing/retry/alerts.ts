import { and, desc, eq, min } from 'drizzle-orm'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import { countRows, type Reader } from '#main/runtime/index.ts'
import { certificateExpiryFromToken } from '../devices/certificates/certificate-token.ts'
import { type ZatcaInvoiceStatus, zatcaCertificates, zatcaDevices, zatcaInvoices } from '../tables.ts'

/** Of all devices, linked or not. */
export const countRecords = (db: Reader, status: ZatcaInvoiceStatus): number =>
  countRows(db, zatcaInvoices, eq(zatcaInvoices.status, status))

/** What the shell's banner warns of. */
export const zatcaAlerts = (db: Reader): ZatcaAlerts => ({
  pending: countRecords(db, 'submitted'),
  oldestPendingAt: oldestPendingAt(db),
  rejected: countRecords(db, 'rejected'),
  failed: countRecords(db, 'failed'),
  certExpiresAt: certExpiresAt(db),
})

const oldestPendingAt = (db: Reader): string | null =>
  db
    .select({ issuedAt: min(zatcaInvoices.issuedAt) })
    .from(zatcaInvoices)
    .where(eq(zatcaInvoices.status, 'submitted'))
    .get()?.issuedAt ?? null

function certExpiresAt(db: Reader): string | null {
  const { deviceId, type, isActive, expiresAt, binarySecurityToken, createdAt, seq } = zatcaCertificates
  const newest = db
    .select({ expiresAt, binarySecurityToken })
    .from(zatcaCertificates)
    .innerJoin(zatcaDevices, eq(zatcaDevices.id, deviceId))
    .where(and(eq(type, 'production'), eq(isActive, true), eq(zatcaDevices.isActive, true)))
    .orderBy(desc(createdAt), desc(seq))
    .get()
  return newest?.expiresAt ?? certificateExpiryFromToken(newest?.binarySecurityToken)
}
