import type { SafeUnitSummary } from '#contract/catalog.ts'
import { refusal } from '#contract/domain-error.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'
import { defaultUnitId } from './default-unit.ts'
import { productFormFaults } from './product-form-texts.ts'
import { imageFields, type ProductImageChange } from './product-image-change.ts'
import { type KnownPrice, shelfPriceToSave, storedPriceOf, vatBpsOf } from './shelf-price.ts'
import { unchangedProduct } from './unchanged-product.ts'

/** The editable fields but the image. */
export interface ProductEntries {
  readonly sku: string
  readonly name: string
  /** Empty for none. */
  readonly nameAr: string
  /** Before VAT. */
  readonly price: string
  readonly knownPrice?: KnownPrice
  readonly trackExpiry: boolean
}

interface FormContext {
  /** As the form opened it; absent for a new product. */
  readonly product?: SafeProductSummary
  /** As it is by now. */
  readonly stored?: SafeProductSummary
  /** From `useSent`. */
  readonly sent: readonly ProductEntries[]
  readonly units: readonly SafeUnitSummary[]
  readonly systemRateBps: number
  readonly image: ProductImageChange
}

export function openingForm(product?: SafeProductSummary): ProductEntries {
  const knownPrice = product && storedPriceOf(product)
  return {
    sku: product?.sku ?? '',
    name: product?.name ?? '',
    nameAr: product?.nameAr ?? '',
    price: knownPrice?.netText ?? '0',
    knownPrice,
    trackExpiry: product?.trackExpiry ?? false,
  }
}

/** A price typed with VAT is both. */
const GROUPS = [['price', 'knownPrice']] as const

/** Builds the full create or update request; throws VALIDATION_FAILED for an invalid form. */
export function productRequest(
  entries: ProductEntries,
  context: FormContext,
): CreateProductInput | UpdateProductInput {
  const { product: opened, stored: product = opened, sent, units, systemRateBps, image } = context
  const changes = changedFields(openingForm(opened), sent, entries, GROUPS)
  const form = { ...openingForm(product), ...changes }
  const sku = form.sku.trim()
  if (!sku) throw refusal(productFormFaults.skuMissing)
  if (!/^[A-Za-z0-9._-]+$/.test(sku)) throw refusal(productFormFaults.skuSigns)
  const name = form.name.trim()
  if (!name) throw refusal(productFormFaults.nameMissing)
  if (!form.price.trim()) throw refusal(productFormFaults.priceInvalid)
  // a typed price comes to what the form showed, though others may have changed the VAT since
  const priced = 'price' in changes ? opened : product
  const rateBps = priced ? vatBpsOf(priced) : systemRateBps
  const sellingPrice = shelfPriceToSave(form.price, rateBps, form.knownPrice)
  if (sellingPrice === undefined) throw refusal(productFormFaults.priceInvalid)
  const unitId = product?.unit.id ?? defaultUnitId(units)
  if (!unitId) throw refusal(productFormFaults.unitMissing)

  const { trackExpiry } = form
  const nameAr = form.nameAr.trim() || undefined
  const entered = { sku, name, nameAr, sellingPrice, unitId, trackExpiry, ...imageFields(image) }
  if (product) {
    const kept = unchangedProduct(product)
    const barcodes = kept.barcodes.length ? kept.barcodes : barcodesFrom(sku)
    return { ...kept, ...entered, barcodes }
  }
  return {
    ...entered,
    categoryId: null,
    brandId: null,
    minStock: 0,
    maxStock: null,
    initialStock: 0,
    expiryDate: null,
    isActive: true,
    barcodes: barcodesFrom(sku),
    priceLevels: [],
  }
}

/** The SKU doubles as the barcode, if it is a valid one. */
const barcodesFrom = (sku: string) =>
  /^[A-Za-z0-9-]{3,64}$/.test(sku) ? [{ barcode: sku, isPrimary: true }] : []
