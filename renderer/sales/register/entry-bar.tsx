import { LoaderCircle, Printer, ScanBarcode } from 'lucide-react'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { saleTypeSchema } from '#contract/sale-record.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { CustomerBox } from './customer-box.tsx'
import { ProductSearchBox } from './product-search-box.tsx'
import { BARCODE_FIELD_ID, CUSTOMER_FIELD_ID, focusBarcode, SEARCH_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface EntryBarProps {
  readonly isBusy: boolean
  readonly onCode: (text: string) => void
  readonly onProduct: (product: SafeProductSummary) => void
  readonly onCustomer: (customer: SafeCustomerSummary) => void
  readonly onError: (message: string) => void
  /** Absent for a user who may not see the printer settings. */
  readonly onPrinting?: () => void
}

/** Above the cart: barcode, search, sale type and, for a credit sale, the customer. */
export function EntryBar({ isBusy, onCode, onProduct, onCustomer, onError, onPrinting }: EntryBarProps) {
  const t = useT()
  const saleType = useRegisterStore(cart => cart.saleType)
  return (
    <div className="grid grid-cols-[minmax(0,1fr)_minmax(0,1fr)_auto] gap-x-3 gap-y-1.5 max-sm:grid-cols-[1fr_auto]">
      <Field id={BARCODE_FIELD_ID} label={t(register.barcodeSku)} className="max-sm:col-span-full">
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
                if (event.key === 'Enter') onCode(event.currentTarget.value)
              }}
            />
          </div>
        )}
      </Field>
      <Field id={SEARCH_FIELD_ID} label={t(register.productSearch)}>
        {() => <ProductSearchBox disabled={isBusy} onPick={onProduct} onError={onError} />}
      </Field>
      <div className="relative">
        <p className="mb-1.5 font-medium" aria-hidden>
          {t(register.saleType)}
        </p>
        <div className="flex gap-3">
          <ChoiceButtons
            label={t(register.saleType)}
            className="h-10!"
            options={saleTypeSchema.options.map(value => ({ value, text: t(common[value]) }))}
            value={saleType}
            onValueChange={chosen => {
              registerStore.getState().setSaleType(chosen)
              focusBarcode()
            }}
          />
          {onPrinting && (
            <Button
              // in a narrow window it moves up beside the caption, and leaves the width to the fields
              className="max-xl:absolute max-xl:inset-e-0 max-xl:-top-1 max-xl:h-7! max-xl:px-2! xl:h-10! xl:px-3!"
              title={t(printing.printing)}
              onClick={onPrinting}
            >
              <Printer />
              <span className="max-xl:sr-only">{t(printing.printing)}</span>
            </Button>
          )}
        </div>
      </div>
      <p
        id={`${BARCODE_FIELD_ID}-note`}
        className="col-span-full text-small text-quiet [@media(max-height:45rem)]:sr-only"
      >
        {t(register.scannerHint)}
      </p>
      {saleType === 'credit' && (
        <Field
          id={CUSTOMER_FIELD_ID}
          label={t(common.customer)}
          className="col-span-full mt-1 grid grid-cols-[auto_1fr] items-center gap-3 [&>label]:mb-0"
        >
          {() => <CustomerBox onPick={onCustomer} onError={onError} />}
        </Field>
      )}
    </div>
  )
}
