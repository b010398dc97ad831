/*
 * Looks up a device's active certificates and replaces them. A replaced row is kept and merely
 * marked inactive, and both steps run in the caller's transaction, so a rollback brings the
 * previous certificate back.
 */
import { and, desc, eq } from 'drizzle-orm'
import { insertRow, type Reader, type Tx, updateRow } from '#main/runtime/index.ts'
import { zatcaCertificates } from '../../tables.ts'
import { certificateExpiryFromToken } from './certificate-token.ts'

type ZatcaCertificateRow = typeof zatcaCertificates.$inferSelect
export type CertificateType = ZatcaCertificateRow['type']

/** Newest first; of both types when none is given. */
export const activeCertificates = (
  db: Reader,
  deviceId: string,
  type?: CertificateType,
): ZatcaCertificateRow[] =>
  db
    .select()
    .from(zatcaCertificates)
    .where(
      and(
        eq(zatcaCertificates.deviceId, deviceId),
        eq(zatcaCertificates.isActive, true),
        type && eq(zatcaCertificates.type, type),
      ),
    )
    .orderBy(desc(zatcaCertificates.seq))
    .all()

/** The new certificate becomes the device's only active one of its type. */
export function storeCertificate(
  tx: Tx,
  deviceId: string,
  type: CertificateType,
  token: string,
  requestId: number | undefined,
): void {
  // Has to run before the insert: afterwards the lookup would find the new row too and switch it
  // off.
  for (const { id } of activeCertificates(tx, deviceId, type))
    updateRow(tx, zatcaCertificates, id, { isActive: false })
  // The expiry is read out of the token itself and is null when the token can't be read.
  insertRow(tx, zatcaCertificates, {
    deviceId,
    type,
    binarySecurityToken: token,
    requestId: requestId?.toString(),
    expiresAt: certificateExpiryFromToken(token),
  })
}
