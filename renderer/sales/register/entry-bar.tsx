/*
 * Renders the inputs beside the barcode and passes what they find to the page's callbacks. The
 * sale type is read from the cart and written back to it, and it decides whether the customer
 * field exists at all. Each part names its grid area, so the surrounding element has to be the
 * grid that places them.
 */
import { Printer } from 'lucide-react'
import { flushSync } from 'react-dom'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { saleTypeSchema } from '#contract/sale-record.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { CustomerBox } from './customer-box.tsx'
import { ProductSearchBox, type ProductSearchBoxProps } from './product-search-box.tsx'
import { BARCODE_FIELD_ID, CUSTOMER_FIELD_ID, focusField, SEARCH_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

/**
 * The first two callbacks go to the product search. The next two go to the customer box, so they
 * can be called only while the sale is on credit.
 */
interface EntryBarProps {
  /**
   * Typed from the search box's own props, so a change of its signature reaches the page through
   * here.
   */
  readonly onProduct: ProductSearchBoxProps['onPick']
  readonly onSearch: ProductSearchBoxProps['onSearch']
  readonly onCustomer: (customer: SafeCustomerSummary) => void
  readonly onError: (message: string) => void
  /** Absent for a user who may not see the printer settings. */
  readonly onPrinting?: () => void
}

/** Beside the barcode: search, sale type and, for a credit sale, the customer. */
export function EntryBar({ onProduct, onSearch, onCustomer, onError, onPrinting }: EntryBarProps) {
  const t = useT()
  // Read from the cart and not kept as state here, so that the buttons and the customer field
  // follow a change made elsewhere.
  const saleType = useRegisterStore(cart => cart.saleType)
  return (
    <>
      <Field
        id={SEARCH_FIELD_ID}
        label={t(register.productSearch)}
        className="[grid-area:search] max-sm:mt-1.5"
      >
        {() => <ProductSearchBox onPick={onProduct} onSearch={onSearch} />}
      </Field>
      <div className="relative [grid-area:type] max-sm:mt-1.5">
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
              // The customer field is mounted only for a credit sale, and focusField looks it up
              // in the document. Without flushSync the render could come after the lookup, which
              // would find no field and leave the focus where it was. With it, choosing credit
              // puts the cursor into the new field, and another type returns it to the barcode.
              flushSync(() => registerStore.getState().setSaleType(chosen))
              focusField(chosen === 'credit' ? CUSTOMER_FIELD_ID : BARCODE_FIELD_ID)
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
      {saleType === 'credit' && (
        <Field
          id={CUSTOMER_FIELD_ID}
          label={t(common.customer)}
          className="mt-2.5 grid [grid-area:customer] grid-cols-[auto_1fr] items-center gap-3 [&>label]:mb-0"
        >
          {() => <CustomerBox onPick={onCustomer} onError={onError} />}
        </Field>
      )}
    </>
  )
}
