import { eq } from 'drizzle-orm'
import type { BusinessTrack } from '#contract/business-track.ts'
import { zatcaInvoices } from '#main/einvoicing/tables.ts'
import { attempt, countRows, type Reader } from '#main/runtime/index.ts'
import { NOTICES, type TellUser } from './notices.ts'

/** E-invoices stay in the database of their sale, where no retry round and no alert of the other track sees them. */
export function tellOfWaitingEInvoices(left: Reader, track: BusinessTrack, tellUser: TellUser): void {
  const waiting = attempt('database-track', () =>
    countRows(left, zatcaInvoices, eq(zatcaInvoices.status, 'submitted')),
  )
  if (waiting) tellUser(NOTICES.eInvoicesLeft(track, waiting))
}
