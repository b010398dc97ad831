import { sql } from 'drizzle-orm'
import type { BusinessTrack } from '#contract/business-track.ts'
import { copyRows, type Reader, type Tx } from '#main/runtime/index.ts'
import { branchProfiles, invoiceSequences, systemSettings } from './tables.ts'

// What the store and the café of one device share of the settings.

export const copySystemSettings = (source: Reader, tx: Tx): boolean => copyRows(source, tx, systemSettings)

export const copyBranch = (source: Reader, tx: Tx, track: BusinessTrack): boolean =>
  copyRows(source, tx, branchProfiles, {
    own: { templateLayout: track, returnPolicy: undefined, serviceChargePolicy: undefined },
  })

export const copyInvoiceNumbers = (source: Reader, tx: Tx): boolean =>
  copyRows(source, tx, invoiceSequences, {
    // an issued invoice number must never be reused
    merged: { nextNumber: sql`max(${invoiceSequences.nextNumber}, "excluded"."nextNumber")` },
  })
