/*
 * Edits a supplier's profile as a controlled form: the profile belongs to the caller, and an edit
 * sends back a whole new one through onChange. Texts are normalised on the way out, so the caller
 * holds the cleaned form. The two number fields also keep their typed text in local state, beside
 * the numbers in the profile. When faults are to be shown, the contract's own schema is run over
 * the profile and its messages are placed at the fields.
 */
import { useState } from 'react'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { type SupplierProfile, supplierProfileSchema } from '#contract/suppliers.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { NumberField } from '#renderer/ui/form-fields.tsx'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { type Option, Select } from '#renderer/ui/select.tsx'
import { LinkedProducts } from './linked-products.tsx'

interface SupplierProfileFieldsProps {
  readonly value: SupplierProfile
  /**
   * Receives the complete profile, not just the edited field, and must feed it back as value, or
   * the selects and text fields won't show the edit.
   */
  readonly onChange: (profile: SupplierProfile) => void
  /** Marks each field that would be refused; a refusal itself gives only the first reason, and no field. */
  readonly showsFaults?: boolean
  readonly productIds?: readonly string[]
  /** Without it the linked products are left out. */
  readonly onProductsChange?: (productIds: string[]) => void
}

const ENTITY_TYPES: Option<SupplierProfile['entityType']>[] = [
  { value: 'establishment', text: 'مؤسسة' },
  { value: 'company', text: 'شركة' },
  { value: 'individual', text: 'فرد' },
  { value: 'foreign', text: 'مورد خارجي' },
]

const VAT_STATUSES: Option<SupplierProfile['vatStatus']>[] = [
  { value: 'unknown', text: 'غير محدد' },
  { value: 'registered', text: 'مسجل ضريبيًا' },
  { value: 'unregistered', text: 'غير مسجل' },
]

/**
 * The order is the order on screen. The const assertion keeps the names as literals, which lets
 * the compiler check them against the profile and limit the cleaning rules below to these fields.
 */
const TEXT_FIELDS = [
  ['legalName', 'الاسم القانوني'],
  ['commercialRegistration', 'السجل التجاري'],
  ['vatNumber', 'الرقم الضريبي'],
  ['country', 'الدولة (SA للسعودية)'],
  ['city', 'المدينة'],
  ['district', 'الحي'],
  ['street', 'الشارع'],
  ['buildingNumber', 'رقم المبنى'],
  ['postalCode', 'الرمز البريدي'],
  ['additionalNumber', 'الرقم الإضافي'],
  ['contactName', 'مسؤول التواصل'],
  ['telephone', 'الهاتف'],
  ['paymentTerms', 'شروط الدفع'],
  ['notes', 'ملاحظات المورد'],
] as const

/** How a text is kept, however it was typed. */
const CLEANED: Partial<Record<(typeof TEXT_FIELDS)[number][0], (text: string) => string>> = {
  commercialRegistration: toAsciiDigits,
  vatNumber: toAsciiDigits,
  // Applied at each change, so "sa" already appears as "SA" while it is typed. A field without a
  // rule here keeps its text as entered.
  country: text => text.toUpperCase(),
  buildingNumber: toAsciiDigits,
  postalCode: toAsciiDigits,
  additionalNumber: toAsciiDigits,
  telephone: toAsciiDigits,
}

/** A supplier's legal identity, national address and terms of payment. */
export function SupplierProfileFields(props: SupplierProfileFieldsProps) {
  const { value, onChange, showsFaults, productIds = [], onProductsChange } = props
  // Spreads the profile of the current render, so a handler that has to change two fields must do
  // it in one call.
  const change = (edit: Partial<SupplierProfile>) => onChange({ ...value, ...edit })
  // Parsed again at each render while faults are shown, so a message goes away as soon as its
  // field is right. A valid profile has no error, which leaves this undefined.
  const issues = showsFaults ? supplierProfileSchema.safeParse(value).error?.issues : undefined
  // Takes the first issue whose path starts with the field, so a field with two faults shows one
  // message at a time.
  const faultOf = (field: keyof SupplierProfile) => issues?.find(({ path }) => path[0] === field)?.message
  // kept as typed: the number alone would lose the point of "12."
  const [daysText, setDaysText] = useState(String(value.dueDays))
  // No limit starts as an empty text, and a limit of 0 as "0". Both texts are read from the
  // profile only at mount, so showing another supplier needs a new key on this component.
  const [limitText, setLimitText] = useState(String(value.creditLimit ?? ''))
  return (
    <ArabicBlock className="flex flex-col gap-4">
      <div className="grid gap-x-4 gap-y-3 sm:grid-cols-2">
        <Field label="نوع المنشأة">
          {control => (
            <Select
              {...control}
              options={ENTITY_TYPES}
              value={value.entityType}
              onValueChange={entityType => change({ entityType })}
            />
          )}
        </Field>
        <Field label="التسجيل الضريبي">
          {control => (
            <Select
              {...control}
              options={VAT_STATUSES}
              value={value.vatStatus}
              onValueChange={vatStatus => change({ vatStatus })}
            />
          )}
        </Field>
        {TEXT_FIELDS.map(([field, label]) => (
          <Field key={field} label={label} error={faultOf(field)}>
            {control => (
              <LocaleTextInput
                {...control}
                autoComplete="off"
                className="text-right"
                maxLength={field === 'notes' ? 2000 : 160}
                value={value[field]}
                onChange={({ target: { value: text } }) =>
                  change({ [field]: CLEANED[field]?.(text) ?? text })
                }
              />
            )}
          </Field>
        ))}
        <NumberField
          label="فترة الاستحقاق بالأيام"
          error={faultOf('dueDays')}
          value={daysText}
          onValueChange={text => {
            setDaysText(text)
            // For "12." the field keeps the point while the profile gets 12. An emptied field
            // gives 0, as Number('') does.
            change({ dueDays: Number(text) })
          }}
        />
        <NumberField
          label="حد الائتمان (فارغ دون حد)"
          error={faultOf('creditLimit')}
          value={limitText}
          onValueChange={text => {
            setLimitText(text)
            // Empty has to be caught first: Number('') is 0, which would mean no credit at all
            // instead of no limit.
            change({ creditLimit: text === '' ? null : Number(text) })
          }}
        />
      </div>
      <p className="text-small text-quiet">
        المورد مرتبط بحساب ذمم الموردين الحالي، مع كشف مستقل لحركاته. يلزم العنوان الوطني والرقم الضريبي
        الصحيح عند تسجيل مورد سعودي مسجل ضريبيًا.
      </p>
      {onProductsChange && <LinkedProducts productIds={productIds} onChange={onProductsChange} />}
    </ArabicBlock>
  )
}
