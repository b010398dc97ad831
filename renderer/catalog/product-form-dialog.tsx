import { useState } from 'react'
import { toBasisPoints } from '#common/decimal.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { effectiveTaxRateBps } from '#common/vat.ts'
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
import { PriceBeforeVatField } from './price-before-vat-field.tsx'
import { PriceWithVatField } from './price-with-vat-field.tsx'
import { formTexts, nameArPurpose } from './product-form-texts.ts'
import { ProductImageUploader } from './product-image-uploader.tsx'
import { products } from './product-labels.ts'
import { productRequest } from './product-request.ts'
import { knownPriceOf } from './shelf-price.ts'
import { useProductImage } from './use-product-image.ts'
import { useSystemVatBps } from './use-system-vat-bps.ts'

interface ProductFormProps {
  /** Absent for a new product. */
  readonly product?: SafeProductSummary
  readonly units: readonly SafeUnitSummary[]
  readonly onOpenChange: (open: boolean) => void
  /** Saves the product; the form closes on success and shows the error otherwise. */
  readonly onSubmit: (input: CreateProductInput | UpdateProductInput) => Promise<void>
}

/** Creates or edits a product; shows only the essential fields. */
export function ProductFormDialog({ open, ...form }: ProductFormProps & { readonly open: boolean }) {
  const systemRateBps = useSystemVatBps()
  // mounted only while open, so the form resets each time
  return open && <ProductForm key={form.product?.id} systemRateBps={systemRateBps} {...form} />
}

function ProductForm(props: ProductFormProps & { readonly systemRateBps: number }) {
  const { product, units, systemRateBps, onOpenChange, onSubmit } = props
  const t = useT()
  const rateBps = product
    ? effectiveTaxRateBps(product.taxCategory, toBasisPoints(product.taxRate))
    : systemRateBps
  const [knownPrice, setKnownPrice] = useState(product && knownPriceOf(product.sellingPrice, rateBps))
  const [sku, setSku] = useState(product?.sku ?? '')
  const [name, setName] = useState(product?.name ?? '')
  const [nameAr, setNameAr] = useState(product?.nameAr ?? '')
  const [price, setPrice] = useState(knownPrice?.netText ?? '0')
  const [trackExpiry, setTrackExpiry] = useState(product?.trackExpiry ?? false)
  const image = useProductImage(product)

  async function send() {
    const form = { sku, name, nameAr, price, trackExpiry, image: image.change }
    await onSubmit(productRequest(form, { product, units, rateBps, knownPrice }))
  }
  const close = () => onOpenChange(false)
  return (
    <FormDialog
      title={t(product ? products.editProduct : products.createProduct)}
      submitLabel={t(product ? products.saveProduct : products.createProduct)}
      busyLabel={<Arabic>{formTexts.saving}</Arabic>}
      canSubmit={!image.isPreparing}
      send={send}
      onSent={close}
      onClose={close}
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
              value={sku}
              onChange={event => setSku(toAsciiDigits(event.target.value))}
              onKeyDown={event => {
                if (event.key !== 'Enter') return
                event.preventDefault() // a scanner's trailing Enter must not submit the form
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
              value={name}
              onChange={event => setName(event.target.value)}
            />
          )}
        </Field>
      </div>
      <TextField
        label={t(common.nameAr)}
        placeholder={t(nameArPurpose)}
        maxLength={200}
        value={nameAr}
        onValueChange={setNameAr}
      />
      <div className="grid grid-cols-[3fr_2fr] gap-4">
        <PriceBeforeVatField value={price} onValueChange={setPrice} rateBps={rateBps} known={knownPrice} />
        <PriceWithVatField
          netText={price}
          rateBps={rateBps}
          known={knownPrice}
          onKnownPriceChange={known => {
            setKnownPrice(known)
            setPrice(known.netText)
          }}
        />
      </div>
      <ProductImageUploader image={image} />
      <Checkbox
        checked={trackExpiry}
        onCheckedChange={setTrackExpiry}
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
