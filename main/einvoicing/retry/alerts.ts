import { and, desc, eq, min, sql } from 'drizzle-orm'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import { countRows, type Db, type Reader } from '#main/runtime/index.ts'
import { certificateExpiryFromToken } from '../devices/certificates/certificate-token.ts'
import { zatcaCertificates, zatcaDevices, zatcaInvoices } from '../tables.ts'

/** Of all devices, linked or not. */
export const countWaiting = (db: Reader): number =>
  countRows(db, zatcaInvoices, eq(zatcaInvoices.status, 'submitted'))

/** What the shell's banner warns of. */
export const zatcaAlerts = async (db: Db): Promise<ZatcaAlerts> => ({
  pending: countWaiting(db),
  oldestPendingAt: oldestPendingAt(db),
  ...(await countRefused(db)),
  certExpiresAt: certExpiresAt(db),
})

/** A refused e-invoice stays refused, so the warning ends once credit notes have taken its whole sale back. */
async function countRefused(db: Db): Promise<Pick<ZatcaAlerts, 'rejected' | 'failed'>> {
  const [refused] = await db.readApart(sql<{ status: 'rejected' | 'failed'; total: number }>`
    SELECT "ZatcaInvoice"."status", count(*) AS "total"
    FROM "ZatcaInvoice" JOIN "Sale" ON "Sale"."id" = "saleId"
    WHERE "ZatcaInvoice"."status" IN ('rejected', 'failed') AND "totalCents" > ifnull((
      SELECT sum("Note"."totalCents") FROM "Sale" AS "Note"
      WHERE "Note"."originalSaleId" = "Sale"."id" AND "Note"."kind" = 'return' AND "Note"."status" = 'completed'), -1)
    GROUP BY 1`)
  const totalOf = (status: 'rejected' | 'failed') => refused.find(row => row.status === status)?.total ?? 0
  return { rejected: totalOf('rejected'), failed: totalOf('failed') }
}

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
