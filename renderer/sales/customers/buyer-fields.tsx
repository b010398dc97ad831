/*
 * Lays out the inputs for a business buyer and keeps no state of its own. A keystroke goes from
 * BuyerField through onValueChange to onChange as a whole new buyer, and shows up once the owner
 * passes that buyer back in. The VAT number alone is checked here, and just to show an error under
 * it: whether the sale may go on is for the owner to decide.
 */
import { isValidVatNumber } from '#common/buyer-vat.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import type { Buyer } from './buyer.ts'

/**
 * The label of an input is looked up by its key in Buyer, so these names have to match;
 * `satisfies` keeps them exact, and a missing one fails the type check in `field`.
 */
export const buyerLabels = {
  name: { en: 'Buyer company name', ar: 'اسم المنشأة المشترية' },
  vatNumber: { en: 'VAT number (15 digits)', ar: 'الرقم الضريبي (15 رقمًا)' },
  crNumber: { en: 'Commercial registration (optional)', ar: 'السجل التجاري (اختياري)' },
  nationalAddress: { en: 'Buyer national address', ar: 'العنوان الوطني للمشتري' },
  street: { en: 'Street', ar: 'الشارع' },
  buildingNumber: { en: 'Building no. (4 digits)', ar: 'رقم المبنى (4 أرقام)' },
  postalCode: { en: 'Postal code (5 digits)', ar: 'الرمز البريدي (5 أرقام)' },
  district: { en: 'District', ar: 'الحي' },
  city: { en: 'City', ar: 'المدينة' },
  invalidVatNumber: { en: 'Invalid VAT number', ar: 'الرقم الضريبي غير صالح' },
} satisfies Record<string, Label>

interface BuyerFieldsProps {
  readonly buyer: Buyer
  /** False when the buyer is a stored customer, who has a name already. */
  readonly asksName: boolean
  readonly onChange: (buyer: Buyer) => void
}

/** The details of a business buyer: name, VAT number, commercial registration and national address. */
export function BuyerFields({ buyer, asksName, onChange }: BuyerFieldsProps) {
  const t = useT()
  // What the inputs have in common. The new buyer is spread from the one of this render, so the
  // owner has to take over each change before the next one comes.
  const field = (key: keyof Buyer) => ({
    label: t(buyerLabels[key]),
    value: buyer[key],
    onValueChange: (text: string) => onChange({ ...buyer, [key]: text }),
  })
  // An empty number is no error, so the form doesn't open in red.
  const isVatWrong = buyer.vatNumber !== '' && !isValidVatNumber(buyer.vatNumber)
  return (
    <div className="flex flex-col gap-3">
      {asksName && <BuyerField id="b2b-name" maxLength={120} {...field('name')} />}
      <BuyerField
        id="b2b-vat"
        isNumber
        placeholder="3XXXXXXXXXXXXX3"
        error={isVatWrong ? t(buyerLabels.invalidVatNumber) : undefined}
        {...field('vatNumber')}
      />
      <BuyerField id="b2b-cr" isNumber maxLength={20} {...field('crNumber')} />
      <fieldset className="grid min-w-0 grid-cols-2 items-end gap-3">
        <legend className="mb-2 text-small font-medium text-quiet">{t(buyerLabels.nationalAddress)}</legend>
        <BuyerField id="b2b-street" className="col-span-2" maxLength={120} {...field('street')} />
        <BuyerField id="b2b-building" isNumber placeholder="1234" {...field('buildingNumber')} />
        <BuyerField id="b2b-postal" isNumber placeholder="12345" {...field('postalCode')} />
        <BuyerField id="b2b-district" maxLength={80} {...field('district')} />
        <BuyerField id="b2b-city" maxLength={80} {...field('city')} />
      </fieldset>
    </div>
  )
}

interface BuyerFieldProps {
  readonly id: string
  readonly label: string
  readonly value: string
  readonly onValueChange: (text: string) => void
  readonly placeholder?: string
  readonly maxLength?: number
  /** Shown in a fixed-width font, left to right, with the digits 0 to 9. */
  readonly isNumber?: boolean
  readonly error?: string
  readonly className?: string
}

function BuyerField({ id, label, onValueChange, isNumber, error, className, ...input }: BuyerFieldProps) {
  // Both are defined outside the component: one made anew at each render would remount the input
  // and lose the focus.
  const Control = isNumber ? NumberInput : LocaleTextInput
  return (
    <Field id={id} label={label} error={error} className={className}>
      {control => (
        <Control
          {...control}
          {...input}
          autoComplete="off"
          onChange={({ target: { value } }) => onValueChange(isNumber ? toAsciiDigits(value) : value)}
        />
      )}
    </Field>
  )
}

/**
 * `inputMode` picks the on-screen keyboard and filters nothing. The props come last, so a
 * className among them replaces the one here.
 */
const NumberInput: typeof LocaleTextInput = props => (
  <Input dir="ltr" inputMode="numeric" className="font-mono rtl:text-right" {...props} />
)
