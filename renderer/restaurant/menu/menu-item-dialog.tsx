/*
 * Holds the text and choices of one menu item while they are edited, and turns them into a create
 * or update request on saving. The inputs write into a single `form` object through `change`;
 * `send` reads the item as it is stored by now, lets `menuItemRequest` merge the form into it, and
 * passes the result to `onSubmit`. What has been sent is remembered in `sent`, which influences
 * the next request, the picture and the way the dialog closes.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeCategorySummary, SafeUnitSummary } from '#contract/catalog.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { PriceBeforeVatField } from '#renderer/catalog/price-before-vat-field.tsx'
import { PriceWithVatField } from '#renderer/catalog/price-with-vat-field.tsx'
import type { SentImage } from '#renderer/catalog/product-image-change.ts'
import { ProductImageUploader } from '#renderer/catalog/product-image-uploader.tsx'
import { useProductImage } from '#renderer/catalog/use-product-image.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { useSent } from '#renderer/ui/use-sent.ts'
import {
  type MenuItemForm,
  type MenuItemRequest,
  menuItemRequest,
  openingForm,
  rateInUse,
} from './menu-item-request.ts'
import { itemForm, menu } from './menu-labels.ts'
import { VatFields } from './vat-fields.tsx'

interface MenuItemDialogProps {
  /** Absent for a new item. */
  readonly product?: SafeProductSummary
  readonly categories: readonly SafeCategorySummary[]
  readonly units: readonly SafeUnitSummary[]
  /**
   * In basis points, so 1500 is 15%. It applies to a new item; an existing one is priced with its
   * own tax rate.
   */
  readonly systemRateBps: number
  /** Saves the item; the dialog closes on success and shows the refusal otherwise. */
  readonly onSubmit: (request: MenuItemRequest) => Promise<void>
  readonly onClose: () => void
  /** In place of `onClose` when something may have been stored, though no answer came. */
  readonly closeAndReload: () => void
}

/** Creates or edits a menu item. Mounted only while open, so that its fields start afresh. */
export function MenuItemDialog(props: MenuItemDialogProps) {
  // The rest, `context`, holds the product, the units and the system's rate, which `rateInUse` and
  // `menuItemRequest` take together.
  const { categories, onSubmit, onClose, closeAndReload, ...context } = props
  const t = useT()
  const { product } = context
  // Read from the product once, on mounting. A newer `product` prop doesn't reset what has been
  // typed.
  const [form, setForm] = useState(() => openingForm(product))
  // Merges into the latest form, not the one of this render, so two changes in a row both survive.
  const change = (part: Partial<MenuItemForm>) => setForm(form => ({ ...form, ...part }))
  const { sent, sending } = useSent<MenuItemForm & SentImage>()
  const image = useProductImage(product, sent)
  // the item's own category may be disabled, or the list may have failed to load
  const own = product?.category
  // Puts the item's own category first when the list lacks it: with an empty list, an item in
  // Drinks still gets Drinks as an option. Without it the select would hold a value that no option
  // matches.
  const offered = own && !categories.some(({ id }) => id === own.id) ? [own, ...categories] : categories
  async function send() {
    // Read again on every attempt, so that the request starts from what others have saved since
    // the dialog opened. If this read fails, nothing is sent.
    const stored = product && (await ipcClient.products.get(product.id))
    // Throws for an invalid form, and has to come before `onSubmit` so that a refused form is
    // neither sent nor remembered as sent.
    const request = menuItemRequest(form, { ...context, stored, sent, image: image.change })
    // `onSubmit` is called first and `sending` gets its promise, along with the exact form and
    // picture that went out. A later attempt compares against these.
    await sending({ ...form, image: image.change }, onSubmit(request))
  }
  // Saving is blocked while a picture is being prepared. Both price fields edit the same price:
  // the one before VAT changes its text alone, the one with VAT sets the text together with the
  // known price, so that the typed shelf price isn't lost to rounding.
  return (
    <FormDialog
      size="large"
      title={t(product ? menu.editItem : menu.newItem)}
      submitLabel={t(common.save)}
      busyLabel={t(itemForm.saving)}
      canSubmit={!image.isPreparing}
      send={send}
      onSent={onClose}
      onClose={sent.length > 0 ? closeAndReload : onClose}
    >
      <div className="thumb-sized grid grid-cols-2 gap-4">
        <Field label={t(itemForm.name)} isRequired>
          {control => (
            <LocaleTextInput
              {...control}
              autoComplete="off"
              placeholder={t(itemForm.nameExample)}
              value={form.name}
              onChange={event => change({ name: event.target.value })}
            />
          )}
        </Field>
        {/* Arabic screens and papers show this name, so renaming the other one alone would change nothing there */}
        <TextField
          label={t(common.nameAr)}
          maxLength={200}
          value={form.nameAr}
          onValueChange={nameAr => change({ nameAr })}
        />
        <PriceBeforeVatField
          value={form.price}
          onValueChange={price => change({ price })}
          rateBps={rateInUse(form, context)}
          known={form.knownPrice}
        />
        <PriceWithVatField
          netText={form.price}
          rateBps={rateInUse(form, context)}
          known={form.knownPrice}
          onKnownPriceChange={knownPrice => change({ price: knownPrice.netText, knownPrice })}
        />
        <Field label={t(itemForm.category)}>
          {control => (
            <Select
              {...control}
              options={[
                { value: '', text: t(itemForm.noCategory) },
                ...offered.map(({ id, name }) => ({ value: id, text: name })),
              ]}
              value={form.categoryId}
              onValueChange={categoryId => change({ categoryId })}
            />
          )}
        </Field>
        <VatFields value={form} onValueChange={change} />
        <ProductImageUploader image={image} />
        <Checkbox
          checked={form.trackExpiry}
          onCheckedChange={trackExpiry => change({ trackExpiry })}
          description={t(itemForm.expiryNote)}
        >
          {t(itemForm.hasExpiry)}
        </Checkbox>
      </div>
    </FormDialog>
  )
}
