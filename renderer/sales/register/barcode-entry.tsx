/*
 * Renders the barcode field with its icon, an optional quantity field laid over its end, and a
 * hint below. The typed text is held by the input element itself, not by state: Enter or Tab
 * passes it to `onCode`, and nothing here empties the field afterwards. What happens to the code
 * and to the focus is up to the caller.
 */
import { LoaderCircle, ScanBarcode } from 'lucide-react'
import type { KeyboardEvent, ReactNode } from 'react'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BARCODE_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface BarcodeEntryProps {
  /**
   * Only swaps the icon for a spinner; the field goes on taking keys meanwhile.
   */
  readonly isBusy: boolean
  /** Of a code that was typed. */
  readonly onCode: (text: string) => void
  /** On the way to the quantity. */
  readonly onTab: (event: KeyboardEvent) => void
  /** The field for the quantity of goods that aren't in the cart yet. */
  readonly awaitedQuantity: ReactNode
}

/** The field that has the focus between two actions, and the hint under it. */
export function BarcodeEntry({ isBusy, onCode, onTab, awaitedQuantity }: BarcodeEntryProps) {
  const t = useT()
  return (
    <>
      <Field id={BARCODE_FIELD_ID} label={t(register.barcodeSku)} className="[grid-area:barcode]">
        {({ id }) => (
          <div className="relative">
            <span className="pointer-events-none absolute inset-s-3 top-3 text-accent-text [&_svg]:size-4">
              {isBusy ? <LoaderCircle className="animate-spin" aria-hidden /> : <ScanBarcode aria-hidden />}
            </span>
            <Input
              id={id}
              dir="ltr"
              autoComplete="off"
              spellCheck={false}
              aria-describedby={`${id}-note`}
              placeholder={t(register.scanPlaceholder)}
              className="h-10! tabular-nums in-[[dir=ltr]]:pl-9 in-[[dir=rtl]]:pr-9 rtl:text-right"
              onKeyDown={event => {
                // Shift+Tab is left out, so that going backwards through the page neither enters
                // the text nor leads to the quantity.
                const isTab = event.key === 'Tab' && !event.shiftKey
                // The text goes out as it stands, also when it is empty or has blanks around it,
                // so `onCode` has to cope with both.
                if (event.key === 'Enter' || isTab) onCode(event.currentTarget.value)
                // Runs after `onCode`, so it sees whatever that changed synchronously. The browser
                // still moves the focus itself unless `onTab` prevents the default.
                if (isTab) onTab(event)
              }}
            />
            {awaitedQuantity && (
              <div className="late absolute inset-e-0.5 top-0.5 w-24">{awaitedQuantity}</div>
            )}
          </div>
        )}
      </Field>
      <p
        id={`${BARCODE_FIELD_ID}-note`}
        className="mt-1.5 text-small text-quiet [grid-area:note] [@media(max-height:45rem)]:sr-only"
      >
        {t(register.scannerHint)}
      </p>
    </>
  )
}
