/*
 * Turns the typed net price into a shelf price on each render and shows the VAT part and the total
 * in the hint under the input. The component keeps no text of its own: value comes from the form
 * and edits go back through onValueChange. Text without a usable shelf price gives the error
 * label, and the amounts fall back to zero.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { type KnownPrice, shelfPriceToSave } from './shelf-price.ts'

const labels = {
  price: { en: 'Price before VAT', ar: 'السعر قبل الضريبة' },
  vat: { en: 'VAT', ar: 'الضريبة' },
  noVat: { en: 'No VAT', ar: 'بدون ضريبة' },
  finalPrice: { en: 'final price', ar: 'السعر النهائي' },
  invalid: { en: 'Invalid price', ar: 'السعر غير صالح' },
}

interface PriceBeforeVatFieldProps {
  readonly value: string
  readonly onValueChange: (text: string) => void
  /**
   * In hundredths of a percent: 1500 is shown as 15%, and 0 shows the text for no VAT.
   */
  readonly rateBps: number
  readonly known?: KnownPrice
}

/** Input for the price before VAT, with a live preview of the shelf price. */
export function PriceBeforeVatField({ value, onValueChange, rateBps, known }: PriceBeforeVatFieldProps) {
  const t = useT()
  const isArabic = useDirection() === 'rtl'
  const gross = shelfPriceToSave(value, rateBps, known)
  // Subtracted in cents, so that binary fractions leave no trace: 115 less 100 is 11500 - 10000 =
  // 1500 cents, shown as 15.
  const vat = gross === undefined ? 0 : fromCents(toCents(gross) - toCents(parseMoneyAmount(value)))
  return (
    <Field
      label={t(labels.price)}
      isRequired
      error={gross === undefined ? t(labels.invalid) : undefined}
      hint={
        <span aria-live="polite">
          {rateBps > 0 ? (
            <>
              {t(labels.vat)} {rateBps / 100}%: <bdi>{formatMoney(vat)}</bdi>
            </>
          ) : (
            t(labels.noVat)
          )}
          {` — ${t(labels.finalPrice)}: `}
          <bdi className="font-semibold text-ink">{formatMoney(gross ?? 0)}</bdi>
          {isArabic && '\u00a0ر.س'}
        </span>
      }
    >
      {control => <MoneyInput {...control} alignEnd={false} value={value} onValueChange={onValueChange} />}
    </Field>
  )
}
