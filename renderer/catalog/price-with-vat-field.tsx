import { useState } from 'react'
import { formatDecimalInputTrimmed, parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { type KnownPrice, knownPriceOf, shelfPriceToSave } from './shelf-price.ts'

const label = { en: 'Price with VAT', ar: 'السعر شامل الضريبة' }

interface PriceWithVatFieldProps {
  /** The text of the field before VAT. */
  readonly netText: string
  readonly rateBps: number
  readonly known?: KnownPrice
  readonly onKnownPriceChange: (price: KnownPrice) => void
}

/** Input for the price as it stands on the shelf; the price before VAT follows it. */
export function PriceWithVatField({ netText, rateBps, known, onKnownPriceChange }: PriceWithVatFieldProps) {
  const t = useT()
  const [typed, setTyped] = useState<string>()
  const shown = typed ?? formatDecimalInputTrimmed(shelfPriceToSave(netText, rateBps, known) ?? 0)
  const edit = (text: string) => {
    if (text === shown) return // only left, not changed
    setTyped(text)
    onKnownPriceChange(knownPriceOf(parseMoneyAmount(text), rateBps))
  }
  return (
    <Field label={t(label)}>
      {control => (
        <MoneyInput
          {...control}
          alignEnd={false}
          maxLength={12}
          value={shown}
          onValueChange={edit}
          onBlur={() => setTyped(undefined)}
        />
      )}
    </Field>
  )
}
