/*
 * Reads and changes the company profile and the print settings, each kept in a single row. Both
 * updates take the same path: an insert that turns into an update when the row exists, then an
 * audit record, in one transaction. They differ in what an omitted field means: in the company it
 * clears the text, in the settings it leaves the value alone.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  CompanyProfileSummary,
  PrintingConfig,
  PrintSettingsSummary,
  UpdateCompanyProfileInput,
  UpdatePrintSettingsInput,
} from '#contract/printing.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { companyProfiles, printSettings } from '../tables.ts'
import { requireCompanySummary, requireSettingsRecord } from './records.ts'
import { checkVatNumber, lacksVatNumber } from './seller-vat-number.ts'

/** Who the shop is on its documents, and how they are printed. */
export class ConfigurationService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  getConfig(): PrintingConfig {
    return { company: requireCompanySummary(this.#db), settings: requireSettingsRecord(this.#db) }
  }

  updateCompany(input: UpdateCompanyProfileInput, actor: AuthenticatedUser): CompanyProfileSummary {
    const change = toCompanyUpdateInput(input)
    // An error in the check, the write or the audit record undoes all of it, so no change is kept
    // without its record.
    return this.#db.transaction(tx => {
      // Runs before the write, while the old row can still be read: a wrong number that is already
      // stored may come back unchanged, but a new wrong one is refused.
      checkVatNumber(tx, change)
      tx.insert(companyProfiles)
        .values({ id: ONLY_ROW, ...change })
        .onConflictDoUpdate({ target: companyProfiles.id, set: change })
        .run()
      const company = requireCompanySummary(tx)
      recordChange(tx, {
        actor,
        action: 'printing.company.update',
        entity: 'CompanyProfile',
        entityId: ONLY_ROW,
        newValue: { name: company.name, taxId: company.taxId },
      })
      return company
    })
  }

  lacksVatNumber(): boolean {
    return lacksVatNumber(this.#db)
  }

  updateSettings(input: UpdatePrintSettingsInput, actor: AuthenticatedUser): PrintSettingsSummary {
    // with the id, so that a request without any setting still has something to set
    const change = { ...input, id: ONLY_ROW }
    return this.#db.transaction(tx => {
      const settings = tx
        .insert(printSettings)
        .values(change)
        .onConflictDoUpdate({ target: printSettings.id, set: change })
        .returning()
        .get()
      const { defaultFormat, thermalPrinterName, a4PrinterName, autoPrintOnComplete } = settings
      recordChange(tx, {
        actor,
        action: 'printing.settings.update',
        entity: 'PrintSettings',
        entityId: settings.id,
        newValue: { defaultFormat, thermalPrinterName, a4PrinterName, autoPrintOnComplete },
      })
      return settings
    })
  }
}

/** A text that is left out is cleared, but the logo stays unless the request names it. */
function toCompanyUpdateInput({ logoData, logoMimeType, ...input }: UpdateCompanyProfileInput) {
  // Null and not undefined, because Drizzle skips an undefined field and the old text would stay.
  // Only email also turns an empty text into null. With satisfies, a new input field fails to
  // compile until it is listed here.
  const texts = {
    name: input.name,
    legalName: input.legalName ?? null,
    address: input.address ?? null,
    phone: input.phone ?? null,
    email: input.email || null,
    taxId: input.taxId ?? null,
    vatNumber: input.vatNumber ?? null,
    crNumber: input.crNumber ?? null,
    postalCode: input.postalCode ?? null,
    footerText: input.footerText ?? null,
  } satisfies Record<keyof typeof input, string | null>
  // Without logoData both logo columns stay out of the change; null empties both.
  return {
    ...texts,
    ...(logoData !== undefined && {
      logoData,
      logoMimeType: logoData === null ? null : (logoMimeType ?? null),
    }),
  }
}
