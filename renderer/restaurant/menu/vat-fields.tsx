/*
 * Draws the select for an item's VAT category and, when that category has listed exemption
 * reasons, a second select for the reason. The component holds no state: each choice is reported
 * as a whole `VatTreatment`, which the parent must pass back as `value`. Changing the category
 * also replaces the reason with the new category's default, so a code never stays behind under a
 * category that it does not belong to.
 */
import { defaultExemptionCode, VAT_CATEGORIES, VAT_EXEMPTION_REASONS } from '#common/vat-exemptions.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import type { MenuItemForm } from './menu-item-request.ts'
import { itemForm, vatCategories } from './menu-labels.ts'

/**
 * The two fields travel together because a reason code only has meaning within its category.
 */
type VatTreatment = Pick<MenuItemForm, 'taxCategory' | 'taxExemptionCode'>

interface VatFieldsProps {
  readonly value: VatTreatment
  readonly onValueChange: (value: VatTreatment) => void
}

/** The item's VAT category and, where that charges none, the reason. */
export function VatFields({ value: { taxCategory, taxExemptionCode }, onValueChange }: VatFieldsProps) {
  const t = useT()
  // Empty for a category without listed reasons, which hides the second field.
  const reasons = VAT_EXEMPTION_REASONS.filter(({ category }) => category === taxCategory)
  return (
    <>
      <Field label={t(itemForm.vat)}>
        {control => (
          <Select
            {...control}
            options={VAT_CATEGORIES.map(value => ({ value, text: t(vatCategories[value]) }))}
            value={taxCategory}
            onValueChange={taxCategory =>
              onValueChange({ taxCategory, taxExemptionCode: defaultExemptionCode(taxCategory) })
            }
          />
        )}
      </Field>
      {reasons.length > 0 && (
        <Field label={t(itemForm.exemptionReason)} className="col-span-2">
          {control => (
            <Select
              {...control}
              options={reasons.map(reason => ({ value: reason.code, text: `${t(reason)} (${reason.code})` }))}
              value={taxExemptionCode ?? defaultExemptionCode(taxCategory) ?? ''}
              onValueChange={taxExemptionCode => onValueChange({ taxCategory, taxExemptionCode })}
            />
          )}
        </Field>
      )}
      <p className="col-span-2 -mt-2 text-small text-quiet">{t(itemForm.vatNote)}</p>
    </>
  )
}
