import type { SafeUnitSummary } from '#contract/catalog.ts'
import { refusal } from '#contract/domain-error.ts'
import type { CreateProductInput, SafeProductSummary, UpdateProductInput } from '#contract/products.ts'
import { defaultUnitId } from './default-unit.ts'
import { productFormFaults } from './product-form-texts.ts'
import { imageFields, type ProductImageChange } from './product-image-change.ts'
import { type KnownPrice, shelfPriceToSave } from './shelf-price.ts'
import { unchangedProduct } from './unchanged-product.ts'

/** The editable fields. */
interface ProductForm {
  readonly sku: string
  readonly name: string
  /** Empty for none. */
  readonly nameAr: string
  /** Before VAT. */
  readonly price: string
  readonly trackExpiry: boolean
  readonly image: ProductImageChange
}

interface FormContext {
  /** Absent for a new product. */
  readonly product?: SafeProductSummary
  readonly units: readonly SafeUnitSummary[]
  readonly rateBps: number
  readonly knownPrice?: KnownPrice
}

/** Builds the full create or update request; throws VALIDATION_FAILED for an invalid form. */
export function productRequest(
  form: ProductForm,
  context: FormContext,
): CreateProductInput | UpdateProductInput {
  const { product, units, rateBps, knownPrice } = context
  const sku = form.sku.trim()
  if (!sku) throw refusal(productFormFaults.skuMissing)
  if (!/^[A-Za-z0-9._-]+$/.test(sku)) throw refusal(productFormFaults.skuSigns)
  const name = form.name.trim()
  if (!name) throw refusal(productFormFaults.nameMissing)
  if (!form.price.trim()) throw refusal(productFormFaults.priceInvalid)
  const sellingPrice = shelfPriceToSave(form.price, rateBps, knownPrice)
  if (sellingPrice === undefined) throw refusal(productFormFaults.priceInvalid)
  const unitId = product?.unit.id ?? defaultUnitId(units)
  if (!unitId) throw refusal(productFormFaults.unitMissing)

  const { trackExpiry, image } = form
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
