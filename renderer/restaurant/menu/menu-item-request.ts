import { toBasisPoints } from '#common/decimal.ts'
import { effectiveTaxRateBps } from '#common/vat.ts'
import type { VatCategory } from '#common/vat-exemptions.ts'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import { refusal } from '#contract/domain-error.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { imageFields, type ProductImageChange } from '#renderer/catalog/product-image-change.ts'
import { type KnownPrice, shelfPriceToSave, storedPriceOf } from '#renderer/catalog/shelf-price.ts'
import { unchangedProduct } from '#renderer/catalog/unchanged-product.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'
import { parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { generatedSku } from '../generated-sku.ts'
import { itemForm } from './menu-labels.ts'

export type MenuItemRequest = CreateProductInput | UpdateProductInput

export interface MenuItemForm {
  readonly name: string
  /** Empty for none. */
  readonly nameAr: string
  /** Before VAT. */
  readonly price: string
  readonly knownPrice?: KnownPrice
  /** Empty for none. */
  readonly categoryId: string
  readonly taxCategory: VatCategory
  readonly taxExemptionCode: string | null
  readonly trackExpiry: boolean
}

interface FormContext {
  /** As the form opened it; absent for a new item. */
  readonly product?: SafeProductSummary
  /** As it is by now. */
  readonly stored?: SafeProductSummary
  /** From `useSent`. */
  readonly sent: readonly MenuItemForm[]
  readonly units: readonly SafeUnitSummary[]
  readonly systemRateBps: number
  readonly image: ProductImageChange
}

export const openingForm = (product?: SafeProductSummary): MenuItemForm => ({
  name: product?.name ?? '',
  nameAr: product?.nameAr ?? '',
  price: product ? storedPriceOf(product).netText : '0',
  knownPrice: product && storedPriceOf(product),
  categoryId: product?.category?.id ?? '',
  taxCategory: product?.taxCategory ?? 'S',
  taxExemptionCode: product?.taxExemptionCode ?? null,
  trackExpiry: product?.trackExpiry ?? false,
})

export const rateInUse = (
  { taxCategory }: MenuItemForm,
  { product, systemRateBps }: Pick<FormContext, 'product' | 'systemRateBps'>,
): number => effectiveTaxRateBps(taxCategory, product ? toBasisPoints(product.taxRate) : systemRateBps)

/** Each pair says one thing: the price as it was typed, and the VAT with its reason. */
const GROUPS = [
  ['price', 'knownPrice'],
  ['taxCategory', 'taxExemptionCode'],
] as const

/** Builds the create or update request; throws VALIDATION_FAILED for an invalid form. */
export function menuItemRequest(entries: MenuItemForm, context: FormContext): MenuItemRequest {
  const { product: opened, stored: product = opened, sent, units, image } = context
  // with another VAT, another price was sent
  const sentForms = sent.map(form =>
    form.taxCategory === entries.taxCategory ? form : { ...form, knownPrice: undefined },
  )
  const changes = changedFields(openingForm(opened), sentForms, entries, GROUPS)
  const form = { ...openingForm(product), ...changes }
  const name = form.name.trim()
  if (!name) throw refusal(itemForm.nameMissing)
  const net = parseMoneyAmount(form.price)
  if (net < 0) throw refusal(itemForm.priceInvalid)
  // a typed price comes to what the form showed, though others may have changed the VAT since
  const rateBps = 'price' in changes ? rateInUse(entries, context) : rateInUse(form, { ...context, product })
  const sellingPrice = shelfPriceToSave(form.price, rateBps, form.knownPrice)
  if (sellingPrice === undefined) throw refusal(itemForm.priceInvalid)

  const { categoryId, taxCategory, taxExemptionCode, trackExpiry } = form
  const entered = {
    name,
    nameAr: form.nameAr.trim() || undefined,
    sellingPrice,
    categoryId: categoryId || null,
    taxCategory,
    taxExemptionCode,
    trackExpiry,
    ...imageFields(image),
  }
  if (product) return { ...unchangedProduct(product), ...entered }

  const [unit] = units
  if (!unit) throw refusal(itemForm.unitMissing)
  const sku = generatedSku('MENU')
  return {
    ...entered,
    sku,
    unitId: unit.id,
    minStock: 0,
    isActive: true,
    barcodes: [{ barcode: sku, isPrimary: true }],
    priceLevels: [],
  }
}
