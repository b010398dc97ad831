/*
 * Lists the sections of the settings page as data: their texts, the permission to see each and the
 * component to show. An entry has either a Panel, which needs only the actor and the version, or a
 * Form, which also needs the loaded drafts and the save functions. The ids are derived from the
 * table, so a new section is added in one place.
 */
import type { ComponentType } from 'react'
import type { PermissionKey } from '#contract/permissions.ts'
import type { Label } from '#renderer/ui/language.ts'
import { BackupSettingsPanel } from './backup/backup-settings-panel.tsx'
import { settings } from './section-labels.ts'
import type { FormProps, PanelProps } from './section-props.ts'
import { About } from './sections/about.tsx'
import { Access } from './sections/access.tsx'
import { Account } from './sections/account.tsx'
import { Appearance } from './sections/appearance.tsx'
import { Barcode } from './sections/barcode.tsx'
import { Branch } from './sections/branch.tsx'
import { Company } from './sections/company.tsx'
import { Invoices } from './sections/invoices.tsx'
import { Mobile } from './sections/mobile.tsx'
import { Printing } from './sections/printing.tsx'
import { Regional } from './sections/regional.tsx'

/**
 * Panel and Form are both optional to the compiler, so an entry with neither would still be
 * accepted and have nothing to show.
 */
export interface Section {
  /** In the list of sections. */
  readonly label: Label
  /** None where the panel brings its own. */
  readonly title?: Label
  /** The permission to see it. */
  readonly permission?: PermissionKey
  /** Shown at once. */
  readonly Panel?: ComponentType<PanelProps>
  /** Shown once the stored settings are there. */
  readonly Form?: ComponentType<FormProps>
}

/**
 * Taken out because these two use the same text as label and as title.
 */
const { appearance, about } = settings

/**
 * The order of the keys is the order of SECTION_IDS. An entry without a permission, such as
 * account or mobile, sets no condition here for seeing it. With satisfies the keys stay literal,
 * which SectionId depends on; an annotation as Record<string, Section> would widen it to string.
 */
export const SECTIONS = {
  appearance: { label: appearance, title: appearance, Panel: Appearance },
  account: { label: settings.account, title: settings.accountSecurity, Form: Account },
  company: {
    label: settings.company,
    title: settings.companyProfile,
    permission: 'printing.read',
    Form: Company,
  },
  branch: {
    label: settings.branch,
    title: settings.branchProfile,
    permission: 'settings.manage',
    Form: Branch,
  },
  regional: {
    label: settings.regional,
    title: settings.currencyAndTax,
    permission: 'settings.manage',
    Form: Regional,
  },
  invoice: {
    label: settings.invoice,
    title: settings.invoiceNumbering,
    permission: 'settings.manage',
    Form: Invoices,
  },
  barcode: {
    label: settings.barcode,
    title: settings.barcodeScanning,
    permission: 'settings.manage',
    Form: Barcode,
  },
  printing: {
    label: settings.printing,
    title: settings.printerSettings,
    permission: 'printing.read',
    Form: Printing,
  },
  mobile: { label: settings.mobilePairing, Panel: Mobile },
  access: {
    label: settings.access,
    title: settings.usersAndPermissions,
    permission: 'users.read',
    Panel: Access,
  },
  backup: {
    label: settings.backup,
    title: settings.backupAndRestore,
    permission: 'backup.read',
    Panel: BackupSettingsPanel,
  },
  about: { label: about, title: about, Panel: About },
} satisfies Record<string, Section>

export type SectionId = keyof typeof SECTIONS
/**
 * Object.keys is typed as string[], hence the cast. It holds because the table is a constant whose
 * keys are the very source of SectionId.
 */
export const SECTION_IDS = Object.keys(SECTIONS) as SectionId[]
