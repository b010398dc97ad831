import { and, eq, inArray } from 'drizzle-orm'
import type { BusinessTrack } from '#contract/business-track.ts'
import { zatcaDevices, zatcaInvoices } from '#main/einvoicing/tables.ts'
import { attempt, countRows, type Reader } from '#main/runtime/index.ts'
import { NOTICES, type TellUser } from './notices.ts'

/** E-invoices stay in the database of their sale, where no retry round and no alert of the other track sees them. */
export function tellOfWaitingEInvoices(left: Reader, track: BusinessTrack, tellUser: TellUser): void {
  // those of an unlinked device can't be sent any more, so changing back wouldn't help
  const linked = left
    .select({ id: zatcaDevices.id })
    .from(zatcaDevices)
    .where(eq(zatcaDevices.isActive, true))
  const canBeSent = and(eq(zatcaInvoices.status, 'submitted'), inArray(zatcaInvoices.deviceId, linked))
  const waiting = attempt('database-track', () => countRows(left, zatcaInvoices, canBeSent))
  if (waiting) tellUser(NOTICES.eInvoicesLeft(track, waiting))
}
