import type { PrintingConfig } from '#contract/printing.ts'
import type {
  BranchProfileSummary,
  ChangeOwnPasswordInput,
  InvoiceSettingsSummary,
  SettingsSummary,
  SystemSettingsSummary,
  UpdateBranchProfileInput,
  UpdateSystemSettingsInput,
} from '#contract/settings.ts'
import { draftOf, type SettingsDraft } from '#renderer/documents/settings-draft.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'

type Contacts = 'address' | 'phone' | 'email' | 'returnPolicy'
type BranchDraft = Omit<BranchProfileSummary, Contacts | 'configured'> & Readonly<Record<Contacts, string>>

interface SystemDraft extends Pick<SystemSettingsSummary, 'barcodeScanMode'> {
  readonly currencyCode: string
  readonly currencySymbol: string
  readonly defaultTaxRate: string
  readonly expiryWarningDays: string
  readonly barcodePrefix: string
}

/** What each form of the page holds, as typed. */
export interface SettingsDrafts {
  readonly documents: SettingsDraft
  readonly branch: BranchDraft
  readonly system: SystemDraft
  readonly invoice: Readonly<Record<keyof InvoiceSettingsSummary, string>>
  readonly passwords: ChangeOwnPasswordInput
}

/** All that is loaded. */
export type StoredDrafts = Omit<SettingsDrafts, 'passwords'>

/** The forms as they were loaded, and as the user has changed them since. */
export interface SettingsForms {
  readonly opened: StoredDrafts
  readonly drafts: SettingsDrafts
}

export const NO_PASSWORDS: ChangeOwnPasswordInput = {
  currentPassword: '',
  newPassword: '',
  confirmPassword: '',
}

/** The documents' draft stays blank for a user who may not read the printing configuration, nor see its forms. */
export const storedDrafts = (
  { branch, system, invoice }: SettingsSummary,
  printing: PrintingConfig | undefined,
): StoredDrafts => ({
  documents: draftOf(printing),
  branch: {
    name: branch.name,
    code: branch.code,
    address: branch.address ?? '',
    phone: branch.phone ?? '',
    email: branch.email ?? '',
    templateLayout: branch.templateLayout,
    returnPolicy: branch.returnPolicy ?? '',
    serviceChargePolicy: branch.serviceChargePolicy,
  },
  system: {
    currencyCode: system.currencyCode,
    currencySymbol: system.currencySymbol,
    defaultTaxRate: String(system.defaultTaxRate),
    expiryWarningDays: String(system.expiryWarningDays),
    barcodePrefix: system.barcodePrefix,
    barcodeScanMode: system.barcodeScanMode,
  },
  invoice: {
    salePrefix: invoice.salePrefix,
    saleNextNumber: String(invoice.saleNextNumber),
    purchasePrefix: invoice.purchasePrefix,
    purchaseNextNumber: String(invoice.purchaseNextNumber),
  },
})

/**
 * In the form that the service stores: a saved `ruh-1` or `2.0` would else look like a new change. For what is about to be
 * saved, not for what is being typed.
 */
export const asStored = ({ documents, branch, system, ...others }: SettingsDrafts): SettingsDrafts => ({
  ...others,
  documents: {
    ...documents,
    thermalPaperWidthMm: plainNumber(documents.thermalPaperWidthMm),
    copies: plainNumber(documents.copies),
  },
  branch: { ...branch, code: branch.code.toUpperCase() },
  system: { ...system, defaultTaxRate: plainNumber(system.defaultTaxRate) },
})

/** What the user has changed, over what is stored by now. */
export function formsOver(
  { opened, drafts }: SettingsForms,
  sent: readonly StoredDrafts[],
  stored: StoredDrafts,
): SettingsForms {
  const over = <Key extends keyof StoredDrafts>(key: Key) => ({
    ...stored[key],
    ...changedFields<StoredDrafts[Key]>(
      opened[key],
      sent.map(drafts => drafts[key]),
      drafts[key],
    ),
  })
  return {
    opened: stored,
    drafts: {
      documents: over('documents'),
      branch: over('branch'),
      system: over('system'),
      invoice: over('invoice'),
      passwords: drafts.passwords,
    },
  }
}

export const branchUpdateOf = (branch: BranchDraft): UpdateBranchProfileInput => ({
  ...branch,
  address: branch.address || null,
  phone: branch.phone || null,
  email: branch.email || null,
  returnPolicy: branch.returnPolicy.trim() || null,
})

const currencyAndTax = ({ currencyCode, currencySymbol, defaultTaxRate }: SystemDraft) => ({
  currencyCode,
  currencySymbol,
  defaultTaxRate: numberIn(defaultTaxRate),
})

export const regionalUpdateOf = (system: SystemDraft): UpdateSystemSettingsInput => ({
  ...currencyAndTax(system),
  expiryWarningDays: Math.min(365, Math.max(0, Math.round(numberIn(system.expiryWarningDays) || 0))),
})

/** No update goes without currency and tax, so they are stored as they are typed at the moment. */
export const barcodeUpdateOf = (system: SystemDraft): UpdateSystemSettingsInput => ({
  ...currencyAndTax(system),
  barcodePrefix: system.barcodePrefix,
  barcodeScanMode: system.barcodeScanMode,
})

const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)$/

const plainNumber = (text: string): string =>
  text.trim() === '' || Number.isNaN(numberIn(text)) ? text : String(numberIn(text))

/** 0 for an empty text, and NaN, which every request refuses, for one that isn't wholly a number. */
function numberIn(text: string): number {
  const trimmed = text.trim()
  return trimmed === '' || DECIMAL.test(trimmed) ? Number(trimmed) : Number.NaN
}
