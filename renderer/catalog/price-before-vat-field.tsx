import { fromCents, toCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { formatDecimalInputTrimmed, parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { type InitialPrice, shelfPriceToSave } from './shelf-price.ts'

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
  readonly rateBps: number
  /** Of an edited product: its untouched price previews as it is stored. */
  readonly initial?: InitialPrice
}

/** Input for the price before VAT, with a live preview of the shelf price. */
export function PriceBeforeVatField({ value, onValueChange, rateBps, initial }: PriceBeforeVatFieldProps) {
  const t = useT()
  const isArabic = useDirection() === 'rtl'
  const net = parseMoneyAmount(value)
  const gross = shelfPriceToSave({ netText: formatDecimalInputTrimmed(net), net, rateBps, initial })
  const vat = gross === undefined ? 0 : fromCents(toCents(gross) - toCents(net))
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
          {isArabic && ' ر.س'}
        </span>
      }
    >
      {control => <MoneyInput {...control} alignEnd={false} value={value} onValueChange={onValueChange} />}
    </Field>
  )
}
