import { useState } from 'react'
import { toBasisPoints } from '#common/decimal.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { effectiveTaxRateBps } from '#common/vat.ts'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { PriceBeforeVatField } from './price-before-vat-field.tsx'
import { PriceWithVatField } from './price-with-vat-field.tsx'
import { formTexts } from './product-form-texts.ts'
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
  const [price, setPrice] = useState(knownPrice?.netText ?? '0')
  const [trackExpiry, setTrackExpiry] = useState(product?.trackExpiry ?? false)
  const image = useProductImage(product)
  const saving = useAction()

  const submit = async () => {
    const form = { sku, name, price, trackExpiry, image: image.change }
    const save = async () => onSubmit(productRequest(form, { product, units, rateBps, knownPrice }))
    if (await saving.run(save)) onOpenChange(false)
  }
  return (
    <Dialog
      open
      onOpenChange={onOpenChange}
      title={t(product ? products.editProduct : products.createProduct)}
      onSubmit={submit}
      isBusy={saving.isBusy}
      footer={
        <>
          <Button disabled={saving.isBusy} onClick={() => onOpenChange(false)}>
            {t(common.cancel)}
          </Button>
          <Button type="submit" look="primary" disabled={saving.isBusy || image.isPreparing}>
            {saving.isBusy ? (
              <Arabic>{formTexts.saving}</Arabic>
            ) : (
              t(product ? products.saveProduct : products.createProduct)
            )}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-4">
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
        {saving.error && <Alert>{saving.error.message}</Alert>}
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
      </div>
    </Dialog>
  )
}
