/*
 * Shows the VAT category of one cart line, and lets a user with permission change it. The line
 * prop supplies the current values, and each choice goes to the cart store through setLineTax, so
 * no copy of the choice is kept here. The reason select depends on the category: it lists only the
 * reasons registered for that category and is left out when there are none.
 */
import { VAT_CATEGORIES, VAT_EXEMPTION_REASONS, type VatCategory } from '#common/vat-exemptions.ts'
import type { RegisterCartLine } from '#renderer/sales/cart/cart-line.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { fill, type Label, useT } from '#renderer/ui/language.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import { TouchSelect } from './touch-select.tsx'

const CATEGORY_LABEL: Record<VatCategory, Label> = {
  S: { en: '15%', ar: '15%' },
  Z: { en: 'Zero', ar: 'صفرية' },
  E: { en: 'Exempt', ar: 'معفاة' },
}

interface LineVatProps {
  readonly line: RegisterCartLine
  readonly mayChange: boolean
}

/** A line's VAT category, in its row of controls; the exemption reason wraps onto a row of its own. */
export function LineVat({ line, mayChange }: LineVatProps) {
  const t = useT()
  const { key, name, taxCategory, taxExemptionCode, defaultTaxCategory, defaultTaxExemptionCode } = line
  // Read once without subscribing, since only the action is needed; fresh values arrive through
  // the line prop.
  const { setLineTax } = registerStore.getState()
  if (!mayChange)
    return (
      <Badge className="ms-auto">
        {t(cafeRegister.vat)} <bdi>{t(CATEGORY_LABEL[taxCategory])}</bdi>
      </Badge>
    )
  // Follows the current category, so a category change swaps the offered reasons on the next
  // render. Choosing the line's default category restores its default exemption code as well,
  // while any other category is sent with null.
  const reasons = VAT_EXEMPTION_REASONS.filter(({ category }) => category === taxCategory)
  return (
    <>
      <TouchSelect
        aria-label={fill(t(cafeRegister.vatOf), { name })}
        className={classes(
          'ms-auto w-22! gap-0 ps-2! pe-1!',
          taxCategory !== defaultTaxCategory && 'border-warn! bg-warn-soft! text-warn!',
        )}
        options={VAT_CATEGORIES.map(value => ({ value, text: t(CATEGORY_LABEL[value]) }))}
        value={taxCategory}
        // without a code, the store takes the category's default reason
        onValueChange={chosen =>
          setLineTax(key, chosen, chosen === defaultTaxCategory ? defaultTaxExemptionCode : null)
        }
      />
      {reasons.length > 0 && (
        <TouchSelect
          aria-label={t(cafeRegister.exemptionReason)}
          options={reasons.map(reason => ({ value: reason.code, text: t(reason) }))}
          value={taxExemptionCode ?? ''}
          onValueChange={code => setLineTax(key, taxCategory, code)}
        />
      )}
    </>
  )
}
