/*
 * Converts between the stored printing configuration and the flat draft that the settings form
 * edits. draftOf turns missing values into empty texts or defaults, and numbers into text. On
 * saving, companyUpdateOf and settingsUpdateOf split the same draft into two updates, with blank
 * optional texts as null. A field added to the draft therefore needs a line in draftOf and in one
 * of the two updates.
 */
import type {
  PrintingConfig,
  ReceiptFormat,
  UpdateCompanyProfileInput,
  UpdatePrintSettingsInput,
} from '#contract/printing.ts'

export type CompanyText =
  | 'name'
  | 'legalName'
  | 'address'
  | 'phone'
  | 'email'
  | 'taxId'
  | 'vatNumber'
  | 'crNumber'
  | 'postalCode'
  | 'footerText'

/** The company's details and the print settings, as typed. An empty printer name is the system's default. */
export interface SettingsDraft extends Readonly<Record<CompanyText, string>> {
  readonly thermalPrinterName: string
  readonly a4PrinterName: string
  readonly defaultFormat: ReceiptFormat
  readonly thermalPaperWidthMm: string
  readonly copies: string
  readonly autoPrintOnComplete: boolean
}

export interface DraftProps {
  readonly draft: SettingsDraft
  readonly onChange: (part: Partial<SettingsDraft>) => void
}

/**
 * Accepts no configuration at all, or just one half of it: draftOf() gives empty texts, 'thermal',
 * a width of '80', '1' copy and no automatic printing. Only null and undefined are replaced, so a
 * stored false or 0 is kept.
 */
export const draftOf = ({ company, settings }: Partial<PrintingConfig> = {}): SettingsDraft => ({
  name: company?.name ?? '',
  legalName: company?.legalName ?? '',
  address: company?.address ?? '',
  phone: company?.phone ?? '',
  email: company?.email ?? '',
  taxId: company?.taxId ?? '',
  vatNumber: company?.vatNumber ?? '',
  crNumber: company?.crNumber ?? '',
  postalCode: company?.postalCode ?? '',
  footerText: company?.footerText ?? '',
  thermalPrinterName: settings?.thermalPrinterName ?? '',
  a4PrinterName: settings?.a4PrinterName ?? '',
  defaultFormat: settings?.defaultFormat ?? 'thermal',
  thermalPaperWidthMm: String(settings?.thermalPaperWidthMm ?? 80),
  copies: String(settings?.copies ?? 1),
  autoPrintOnComplete: settings?.autoPrintOnComplete ?? false,
})

/**
 * Trims as well: '  ' becomes null and ' 12 ' becomes '12'. The company's name doesn't pass
 * through here and is sent as typed.
 */
const orNull = (text: string): string | null => text.trim() || null

/** Names every text, because an update clears those that it leaves out. */
export const companyUpdateOf = (draft: SettingsDraft): UpdateCompanyProfileInput => ({
  name: draft.name,
  legalName: orNull(draft.legalName),
  address: orNull(draft.address),
  phone: orNull(draft.phone),
  email: orNull(draft.email),
  taxId: orNull(draft.taxId),
  vatNumber: orNull(draft.vatNumber),
  crNumber: orNull(draft.crNumber),
  postalCode: orNull(draft.postalCode),
  footerText: orNull(draft.footerText),
})

/**
 * A printer name of '' goes out as null, which draftOf reads back as '', so the choice of the
 * system's default survives a round trip. The numbers turn from text back into numbers here: '80'
 * becomes 80.
 */
export const settingsUpdateOf = (draft: SettingsDraft): UpdatePrintSettingsInput => ({
  thermalPrinterName: orNull(draft.thermalPrinterName),
  a4PrinterName: orNull(draft.a4PrinterName),
  defaultFormat: draft.defaultFormat,
  thermalPaperWidthMm: Number(draft.thermalPaperWidthMm),
  copies: Number(draft.copies),
  autoPrintOnComplete: draft.autoPrintOnComplete,
})
