/*
 * Holds the entries of one product form from opening to saving. The fields write into one form
 * state through change, and send turns that state, together with a fresh copy of the product, into
 * a request that goes to onSubmit. The two price fields share price and knownPrice: typing before
 * VAT changes the price alone, while typing with VAT sets both. Attempts to save are remembered in
 * sent, which feeds the image hook and the next request and decides how the dialog closes.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { useSent } from '#renderer/ui/use-sent.ts'
import { PriceBeforeVatField } from './price-before-vat-field.tsx'
import { PriceWithVatField } from './price-with-vat-field.tsx'
import { formTexts, nameArPurpose } from './product-form-texts.ts'
import type { SentImage } from './product-image-change.ts'
import { ProductImageUploader } from './product-image-uploader.tsx'
import { products } from './product-labels.ts'
import { openingForm, type ProductEntries, productRequest } from './product-request.ts'
import { vatBpsOf } from './shelf-price.ts'
import { useProductImage } from './use-product-image.ts'
import { useSystemVatBps } from './use-system-vat-bps.ts'

interface ProductFormProps {
  /** Absent for a new product. */
  readonly product?: SafeProductSummary
  readonly units: readonly SafeUnitSummary[]
  /**
   * Called with false alone; opening is up to the parent.
   */
  readonly onOpenChange: (open: boolean) => void
  /** In place of `onOpenChange` when something may have been stored, though no answer came. */
  readonly closeAndReload: () => void
  /** Saves the product; the form closes on success and shows the error otherwise. */
  readonly onSubmit: (input: CreateProductInput | UpdateProductInput) => Promise<void>
}

/** Creates or edits a product; shows only the essential fields. */
export function ProductFormDialog({ open, ...form }: ProductFormProps & { readonly open: boolean }) {
  // Read out here, where the component stays mounted between openings, and handed down as a prop.
  const systemRateBps = useSystemVatBps()
  // mounted only while open, so the form resets each time
  return open && <ProductForm key={form.product?.id} systemRateBps={systemRateBps} {...form} />
}

function ProductForm(props: ProductFormProps & { readonly systemRateBps: number }) {
  const { product, units, systemRateBps, onOpenChange, closeAndReload, onSubmit } = props
  const t = useT()
  // An existing product is priced at its own VAT rate; a new one has none yet and takes the rate
  // of the system.
  const rateBps = product ? vatBpsOf(product) : systemRateBps
  // Read once on mount. A newer product object with the same id does not overwrite what the user
  // has typed; another id remounts the form through its key.
  const [form, setForm] = useState(() => openingForm(product))
  // Merges into the latest state instead of the rendered one, so two changes in a row do not undo
  // each other.
  const change = (part: Partial<ProductEntries>) => setForm(form => ({ ...form, ...part }))
  const { sent, sending } = useSent<ProductEntries & SentImage>()
  const image = useProductImage(product, sent)

  async function send() {
    // Fetched just before saving, because product is as old as the page. With both copies
    // productRequest can keep what was changed elsewhere in the meantime. A new product has no id
    // to fetch, so stored stays undefined. If the fetch fails, nothing is submitted.
    const stored = product && (await ipcClient.products.get(product.id))
    const context = { product, stored, sent, units, systemRateBps, image: image.change }
    // The arguments run first: productRequest throws on a refused entry, and then neither onSubmit
    // nor sending is called. Otherwise sending gets the entries as they were sent, with the image,
    // along with the promise of the answer.
    await sending({ ...form, image: image.change }, onSubmit(productRequest(form, context)))
  }
  // Used after a successful save, and for closing by hand as long as nothing has been sent. After
  // an attempt, closing by hand goes through closeAndReload instead.
  const close = () => onOpenChange(false)
  return (
    <FormDialog
      title={t(product ? products.editProduct : products.createProduct)}
      submitLabel={t(product ? products.saveProduct : products.createProduct)}
      busyLabel={<Arabic>{formTexts.saving}</Arabic>}
      canSubmit={!image.isPreparing}
      send={send}
      onSent={close}
      onClose={sent.length > 0 ? closeAndReload : close}
    >
      <div className="grid grid-cols-[2fr_3fr] gap-4">
        <Field
          label={<Arabic>{formTexts.sku}</Arabic>}
          isRequired
          hint={<Arabic>{formTexts.skuHint}</Arabic>}
        >
          {control => (
            <LocaleTextInput
              {...control}
              data-keeps-scan
              className="font-mono placeholder:font-sans"
              placeholder={formTexts.skuExample}
              value={form.sku}
              onChange={event => change({ sku: toAsciiDigits(event.target.value) })}
              onKeyDown={event => {
                if (event.key !== 'Enter') return
                event.preventDefault() // a scanner's trailing Enter must not submit the form
                // With the whole code selected, the next scan replaces it instead of being
                // appended to it.
                event.currentTarget.select()
              }}
            />
          )}
        </Field>
        <Field label={<Arabic>{formTexts.name}</Arabic>} isRequired>
          {control => (
            <LocaleTextInput
              {...control}
              placeholder={formTexts.nameExample}
              value={form.name}
              onChange={event => change({ name: event.target.value })}
            />
          )}
        </Field>
      </div>
      <TextField
        label={t(common.nameAr)}
        placeholder={t(nameArPurpose)}
        maxLength={200}
        value={form.nameAr}
        onValueChange={nameAr => change({ nameAr })}
      />
      <div className="grid grid-cols-[3fr_2fr] gap-4">
        <PriceBeforeVatField
          value={form.price}
          onValueChange={price => change({ price })}
          rateBps={rateBps}
          known={form.knownPrice}
        />
        <PriceWithVatField
          netText={form.price}
          rateBps={rateBps}
          known={form.knownPrice}
          onKnownPriceChange={knownPrice => change({ price: knownPrice.netText, knownPrice })}
        />
      </div>
      <ProductImageUploader image={image} />
      <Checkbox
        checked={form.trackExpiry}
        onCheckedChange={trackExpiry => change({ trackExpiry })}
        description={<Arabic>{formTexts.trackExpiryHint}</Arabic>}
      >
        <Arabic>{formTexts.trackExpiry}</Arabic>
      </Checkbox>
      <p className="text-small text-quiet">
        <Arabic>{formTexts.automaticFields}</Arabic>
      </p>
    </FormDialog>
  )
}
