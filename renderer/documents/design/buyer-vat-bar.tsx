import { useLayoutEffect, useRef } from 'react'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { designLabels } from './design-labels.ts'

interface BuyerVatBarProps {
  readonly value: string
  readonly onValueChange: (value: string) => void
  /** Set once the sheet is hidden, so that a number begun in the sheet can be finished here. */
  readonly takesFocus: boolean
}

/** Asks for the number without which there is no standard invoice to show. */
export function BuyerVatBar({ value, onValueChange, takesFocus }: BuyerVatBarProps) {
  const t = useT()
  const field = useRef<HTMLInputElement>(null)
  // as the sheet goes, and not a moment later: the next key is already on its way
  useLayoutEffect(() => {
    if (takesFocus) field.current?.focus()
  }, [takesFocus])
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-1.5 rounded-medium bg-warn-soft px-3.5 py-2">
      <label htmlFor="design-buyer-vat" className="font-medium text-warn">
        {t(designLabels.buyerVatRequired)}
      </label>
      <Input
        ref={field}
        id="design-buyer-vat"
        dir="ltr"
        inputMode="numeric"
        autoComplete="off"
        placeholder="3XXXXXXXXXXXXX3"
        className="max-w-44 font-mono"
        value={value}
        onChange={event => onValueChange(event.target.value)}
      />
    </div>
  )
}
