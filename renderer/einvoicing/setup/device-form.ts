/*
 * Holds the values of the set-up form and the pure functions over them. `prefilled` fills gaps
 * from the company's profile, `toRequest` gives the form as it is sent, and `problemsOf` checks
 * the result of `toRequest`, so the text that is checked is the text that is sent.
 */
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import type { CompanyProfileSummary } from '#contract/printing.ts'
import { BUILDING_NUMBER, CR_NUMBER, POSTAL_CODE } from '#contract/zatca-onboarding.ts'
import type { ENVIRONMENT_OPTIONS, INVOICE_TYPE_OPTIONS, setupFields } from './setup-labels.ts'

export type TextName = keyof typeof setupFields

/**
 * A new entry in `setupFields` becomes a required text here, and `NEW_DEVICE` doesn't compile
 * until it has a value for it.
 */
export type DeviceForm = Readonly<Record<TextName, string>> & {
  readonly environment: (typeof ENVIRONMENT_OPTIONS)[number]['value']
  readonly invoiceType: (typeof INVOICE_TYPE_OPTIONS)[number]['value']
}

export const NEW_DEVICE: DeviceForm = {
  organizationName: '',
  vatNumber: '',
  crNumber: '',
  branchName: '',
  buildingNumber: '',
  street: '',
  district: '',
  city: '',
  postalCode: '',
  location: '',
  commonName: 'KOLVENPOS-EGS-1',
  environment: 'production',
  invoiceType: '1100',
}

/**
 * `taxId` stands in for a missing `vatNumber`, and `name` for a missing `legalName`.
 */
type Company = Pick<
  CompanyProfileSummary,
  'name' | 'legalName' | 'vatNumber' | 'taxId' | 'crNumber' | 'postalCode'
>

/** What the user has typed meanwhile stays. */
export const prefilled = (form: DeviceForm, company: Company): DeviceForm => ({
  ...form,
  vatNumber: form.vatNumber || company.vatNumber || company.taxId || '',
  organizationName: form.organizationName || company.legalName || company.name,
  crNumber: form.crNumber || company.crNumber || '',
  postalCode: form.postalCode || company.postalCode || '',
})

/** The certificate of registration prints its number in groups. */
export const toRequest = (form: DeviceForm): DeviceForm => ({
  ...form,
  crNumber: form.crNumber.replace(/\s/g, ''),
})

/**
 * One visible character anywhere is enough; a text of spaces alone fails.
 */
const NOT_BLANK = /\S/

/**
 * Problems are reported in this order, whatever the order on screen. The type doesn't demand a row
 * for each field: one without a row goes unchecked.
 */
const RULES: readonly (readonly [TextName, RegExp, problem: string])[] = [
  ['vatNumber', SAUDI_VAT_REGEX, 'الرقم الضريبي يجب أن يكون 15 رقمًا يبدأ وينتهي بـ 3'],
  ['crNumber', CR_NUMBER, 'رقم السجل التجاري مطلوب (أرقام وحروف إنجليزية فقط)'],
  ['buildingNumber', BUILDING_NUMBER, 'رقم المبنى في العنوان الوطني 4 أرقام'],
  ['postalCode', POSTAL_CODE, 'الرمز البريدي 5 أرقام'],
  ['organizationName', NOT_BLANK, 'اسم المنشأة مطلوب'],
  ['branchName', NOT_BLANK, 'اسم الفرع مطلوب'],
  ['location', NOT_BLANK, 'الموقع مطلوب'],
  ['street', NOT_BLANK, 'الشارع مطلوب'],
  ['district', NOT_BLANK, 'الحي مطلوب'],
  ['city', NOT_BLANK, 'المدينة مطلوب'],
  ['commonName', NOT_BLANK, 'اسم الجهاز مطلوب'],
]

export function problemsOf(form: DeviceForm): { readonly field: TextName; readonly text: string }[] {
  // ' 1010 101 234' is tested as '1010101234'. The other fields are tested as typed, so a space
  // before the VAT number is a problem.
  const request = toRequest(form)
  return RULES.filter(([field, pattern]) => !pattern.test(request[field])).map(([field, , text]) => ({
    field,
    text,
  }))
}
