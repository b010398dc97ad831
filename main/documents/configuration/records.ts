/*
 * Creates and reads the company profile and the print settings, each kept as a single row under
 * `ONLY_ROW`. Seeding inserts both rows, and the readers rely on that: they return the row or
 * throw, so callers never handle an absent one. The company can be read in two ways, as the full
 * record or as a summary that tells only whether a logo is there.
 */
import { eq, sql } from 'drizzle-orm'
import { receipts } from '#common/documents/labels.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import type { Message } from '#contract/messages/message.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import type { CompanyProfileSummary } from '#contract/printing.ts'
import {
  copyRows,
  type Db,
  findRow,
  prepared,
  type Reader,
  type Tx,
  type WholeAnswer,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { companyProfiles, printSettings } from '../tables.ts'

type CompanyRecord = typeof companyProfiles.$inferSelect
type SettingsRecord = typeof printSettings.$inferSelect

/** Creates the two rows; existing ones are left alone. */
export function seedDefaults(db: Db): void {
  // One transaction, so a failure on the second insert doesn't leave the first row behind alone.
  db.transaction(tx => {
    tx.insert(companyProfiles)
      .values({
        id: ONLY_ROW,
        name: 'My Store',
        address: 'Main Street, Local Branch',
        footerText: receipts.thankYou.en,
      })
      .onConflictDoNothing()
      .run()
    // Only the id is given; the other columns take what the table declares for them.
    tx.insert(printSettings).values({ id: ONLY_ROW }).onConflictDoNothing().run()
  })
}

/** From another database of this device: its store and its café belong to one company. */
export const copyCompanyProfile = (source: Reader, tx: Tx): boolean => copyRows(source, tx, companyProfiles)

/** With the logo, for a document. */
export const requireCompanyRecord = (db: Reader): CompanyRecord =>
  findRow(db, companyProfiles, ONLY_ROW) ?? missing(printingMessages.companyMissing)

export const requireSettingsRecord = (db: Reader): SettingsRecord =>
  findRow(db, printSettings, ONLY_ROW) ?? missing(printingMessages.printSettingsMissing)

const selectSummary = prepared(db => {
  const { name, legalName, address, phone, email, taxId, vatNumber, crNumber, postalCode } = companyProfiles
  // `logoData` serves the `hasLogo` test and isn't selected itself. A null logo can make that test
  // null, which `ifnull` turns into 0, so the summary says false and not null.
  const { id, footerText, logoMimeType, logoData } = companyProfiles
  // `octet_length` doesn't read the image
  const hasLogo = sql`ifnull(octet_length(${logoData}) > 0 AND ${logoMimeType} <> '', 0)`.mapWith(Boolean)
  return db
    .select({
      name,
      legalName,
      address,
      phone,
      email,
      taxId,
      vatNumber,
      crNumber,
      postalCode,
      footerText,
      hasLogo,
      logoMimeType,
    })
    .from(companyProfiles)
    .where(eq(id, ONLY_ROW))
})

/** Without the logo: the register asks for it after every sale. */
export const requireCompanySummary = (db: Reader): WholeAnswer<CompanyProfileSummary> =>
  selectSummary.get(db) ?? missing(printingMessages.companyMissing)

/**
 * The return type `never` lets this stand after `??`, so the result types of the readers above
 * don't include undefined.
 */
function missing(message: Message): never {
  throw new AuthDomainError('DATABASE_UNAVAILABLE', message)
}
