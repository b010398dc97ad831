/*
 * Gathers the figures for the shell's warning banner from the database and the device manager. One
 * grouped query counts the unsettled e-invoices by status, and it needs the ids of devices with a
 * key problem beforehand, because those come from the manager and not from a table. Certificate
 * expiry is read separately, from the stored value or else from the certificate's token.
 */
import { and, desc, eq, type SQL, sql } from 'drizzle-orm'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import type { Db, Reader } from '#main/runtime/index.ts'
import { certificateExpiryFromToken } from '../devices/certificates/certificate-token.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { zatcaCertificates, zatcaDevices } from '../tables.ts'

interface Unsettled {
  readonly status: 'submitted' | 'rejected' | 'failed'
  readonly total: number
  readonly oldestAt: string
}

/** What the shell's banner warns of. */
export async function zatcaAlerts(db: Db, manager: ZatcaManager): Promise<ZatcaAlerts> {
  // Linked or not: an unlinked device can still own waiting invoices. An empty table also matters
  // below, where it means a forgotten device if the manager still holds a certified one.
  const devices = db.select({ id: zatcaDevices.id }).from(zatcaDevices).all()
  const withoutKeys = devices.map(({ id }) => id).filter(id => manager.keyProblemOf(id))
  // The ids travel as a JSON array, so an empty list excludes nothing.
  const [unsettled] = await db.readApart(selectUnsettled(withoutKeys))
  const [certified] = db.all<{ id: string }>(sql`SELECT "id" FROM "CertifiedDevice"`)
  // A status without invoices has no group and so no row, which leaves its variable undefined;
  // hence the fallbacks to 0 and null.
  const { submitted, rejected, failed } = Object.fromEntries(unsettled.map(row => [row.status, row]))
  return {
    pending: submitted?.total ?? 0,
    oldestPendingAt: submitted?.oldestAt ?? null,
    rejected: rejected?.total ?? 0,
    failed: failed?.total ?? 0,
    certExpiresAt: certExpiresAt(db),
    keyProblem: certified ? manager.keyProblemOf(certified.id) : null,
    deviceForgotten: devices.length === 0 && manager.holdsCertifiedDevice(),
  }
}

/**
 * Without what nobody can settle now: the e-invoices of a device that was only tried out and unlinked, waiting ones whose
 * device has no keys that open, and refused ones whose whole sale was taken back by credit notes or lost by a restore.
 */
const selectUnsettled = (withoutKeys: readonly string[]): SQL<Unsettled> => sql`
  SELECT "ZatcaInvoice"."status", count(*) AS "total", min("issuedAt") AS "oldestAt"
  FROM "ZatcaInvoice" INDEXED BY "ZatcaInvoice_status_issuedAt_idx" CROSS JOIN "Sale" ON "Sale"."id" = "saleId"
  WHERE "ZatcaInvoice"."status" IN ('submitted', 'rejected', 'failed')
    AND "deviceId" NOT IN (SELECT "id" FROM "ZatcaDevice" WHERE NOT "isActive" AND "environment" <> 'production')
    AND iif("ZatcaInvoice"."status" = 'submitted',
      "deviceId" NOT IN (SELECT "value" FROM json_each(${JSON.stringify(withoutKeys)})),
      "Sale"."status" = 'completed' AND "totalCents" > ifnull((
        SELECT sum("Note"."totalCents") FROM "Sale" AS "Note"
        WHERE "Note"."originalSaleId" = "Sale"."id" AND "Note"."kind" = 'return' AND "Note"."status" = 'completed'), -1))
  GROUP BY 1`

function certExpiresAt(db: Reader): string | null {
  const { deviceId, type, isActive, expiresAt, binarySecurityToken, seq } = zatcaCertificates
  // Several production certificates can be active after a renewal; the highest seq wins.
  const newest = db
    .select({ expiresAt, binarySecurityToken })
    .from(zatcaCertificates)
    .innerJoin(zatcaDevices, eq(zatcaDevices.id, deviceId))
    .where(and(eq(type, 'production'), eq(isActive, true), eq(zatcaDevices.isActive, true)))
    .orderBy(desc(seq))
    .get()
  return newest?.expiresAt ?? certificateExpiryFromToken(newest?.binarySecurityToken)
}
