import { ne, notInArray, or, sql } from 'drizzle-orm'
import { type Db, isoNow, nowMs, preparedSql, type Slot } from '#main/runtime/index.ts'
import { findConfig } from '../devices/configuration.ts'
import { getActiveDevice } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { enabledKinds } from '../issuance/enabled-kinds.ts'
import { pendingEInvoices } from '../tables.ts'

/** A younger sale may still be in its own first processing. */
const LEFT_ALONE_MS = 2 * 60_000

// a sale that is dated in the future isn't young: the clock has been set back since
const selectDue = preparedSql(
  (youngSince: Slot<string>, now: Slot<string>, limit: Slot<number>) => sql<{ id: string }>`
    SELECT "Sale"."id" FROM "PendingEInvoice" CROSS JOIN "Sale" ON "Sale"."id" = "PendingEInvoice"."id"
    WHERE NOT ("completedAt" > ${youngSince} AND "completedAt" <= ${now})
    ORDER BY "PendingEInvoice"."seq" LIMIT ${limit}`,
)

/** The sales that still have no e-invoice and must have one, the first completed first. None while the device can't sign. */
export function dueSales(db: Db, manager: ZatcaManager, limit: number): string[] {
  const device = getActiveDevice(db)
  const config = device && findConfig(db, device.environment)
  if (!device || !config?.isEnabled || !manager.hasProductionCredentials(device.id)) return []
  const { environment, invoiceKind } = pendingEInvoices
  const neverIssued = or(
    ne(environment, device.environment),
    notInArray(invoiceKind, enabledKinds(config.invoiceTypes)),
  )
  db.transaction(tx => tx.delete(pendingEInvoices).where(neverIssued).run())
  const youngSince = new Date(nowMs() - LEFT_ALONE_MS).toISOString()
  return selectDue.all(db, youngSince, isoNow(), limit).map(({ id }) => id)
}
