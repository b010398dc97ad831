/*
 * Turns a fixed table of company details into draft fields, one for each entry and in the table's
 * order. The form's props are passed on to each field unchanged, so the draft itself lives with
 * the caller.
 */
import { common } from '#renderer/ui/common-labels.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import type { Label } from '#renderer/ui/language.ts'
import { printing } from './printing-labels.ts'
import type { CompanyText, DraftProps } from './settings-draft.ts'

interface CompanyField {
  readonly key: CompanyText
  readonly label: Label
  readonly maxLength: number
  /** The narrow fields hold numbers or an e-mail address, so they are written left to right. */
  readonly width: keyof typeof WIDTHS
}

/**
 * The spans add up to rows of six columns: two halves make 3 + 3, three thirds 2 + 2 + 2. The
 * caller's grid has to provide those six.
 */
const WIDTHS = { third: 'sm:col-span-2', half: 'sm:col-span-3', full: 'col-span-full' } as const

/**
 * The order matters for the layout: moving one of the three `third` fields away from the others
 * leaves a gap in their row. Only `name` is required.
 */
const FIELDS: readonly CompanyField[] = [
  { key: 'name', label: printing.displayName, maxLength: 120, width: 'half' },
  { key: 'legalName', label: printing.legalName, maxLength: 160, width: 'half' },
  { key: 'address', label: common.address, maxLength: 240, width: 'full' },
  { key: 'phone', label: common.phone, maxLength: 32, width: 'third' },
  { key: 'email', label: common.email, maxLength: 254, width: 'third' },
  { key: 'taxId', label: printing.vatTaxId, maxLength: 64, width: 'third' },
  { key: 'footerText', label: printing.footerText, maxLength: 240, width: 'full' },
]

/** What every document says about the shop. */
export const CompanyFields = (form: DraftProps) =>
  FIELDS.map(({ key, label, maxLength, width }) => (
    <DraftField
      key={key}
      {...form}
      name={key}
      label={label}
      maxLength={maxLength}
      isRequired={key === 'name'}
      isLatin={width === 'third'}
      className={WIDTHS[width]}
    />
  ))
