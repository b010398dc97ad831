/*
 * Checks a product about to be written against what the database holds and throws at the first
 * conflict: the SKU, then unit, category and brand, then the barcodes. It writes nothing, so a
 * result counts only while the caller goes on in the same transaction. The barcode check is also
 * exported by itself, for a caller that settles the rest in its own way.
 */
import { notFound, refusal } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import type { CreateProductInput, UpdateProductInput } from '#contract/products.ts'
import type { Reader } from '#main/runtime/index.ts'
import { BrandRepository } from '../references/brand-repository.ts'
import { CategoryRepository } from '../references/category-repository.ts'
import { UnitRepository } from '../references/unit-repository.ts'
import { ProductRepository } from './product-repository.ts'
import { takenBarcodes } from './write-product.ts'

type ProductInput = CreateProductInput | UpdateProductInput

/** Refuses a taken SKU or barcode and invalid references. On an update, `productId` excludes the product itself. */
export function checkProduct(db: Reader, input: ProductInput, productId?: string): void {
  const holder = new ProductRepository(db).findBySku(input.sku)
  // On a create `productId` is undefined, so any holder of the SKU is a conflict.
  if (holder && holder.id !== productId) throw refusal(catalogMessages.skuTaken, { field: 'sku' })
  validateReferences(db, input)
  assertBarcodesAvailable(db, input.barcodes, productId)
}

function validateReferences(db: Reader, { unitId, categoryId, brandId }: ProductInput): void {
  const { selectedUnitNotFound, selectedCategoryNotFound, selectedBrandNotFound } = catalogMessages
  // An inactive unit is refused like a missing one, even on an update that leaves the unit as it
  // was. Category and brand are held to the same rule, but may be left empty.
  if (!new UnitRepository(db).findById(unitId)?.isActive) throw notFound(selectedUnitNotFound)
  if (categoryId && !new CategoryRepository(db).findById(categoryId)?.isActive)
    throw notFound(selectedCategoryNotFound)
  if (brandId && !new BrandRepository(db).findById(brandId)?.isActive) throw notFound(selectedBrandNotFound)
}

export function assertBarcodesAvailable(
  db: Reader,
  barcodes: readonly { readonly barcode: string }[],
  productId?: string,
): void {
  const codes = barcodes.map(({ barcode }) => barcode)
  const [taken] = takenBarcodes(db, codes, productId)
  // Just one code is named in `detail`, even if several are taken.
  if (taken !== undefined) throw refusal(catalogMessages.barcodeTaken, { detail: taken, field: 'barcodes' })
}
