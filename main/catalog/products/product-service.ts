/*
 * Carries out product requests. Reads go through the repository and leave as mapped summaries;
 * each write runs in one transaction, so a failure at any step undoes the product, its stock, the
 * change record and the outbox event together. Within a write the order matters: existence and
 * conflicts are checked first, then the tables are written, and the event comes after them because
 * its payload is read back from the tables.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import type {
  CreateProductInput,
  ProductImageResult,
  ProductListQuery,
  ProductListResult,
  SafeProductSummary,
  UpdateProductInput,
} from '#contract/products.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db, Tx } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { barcodeLookupCandidates } from './barcode-lookup.ts'
import { checkProduct } from './check-product.ts'
import { openStock } from './opening-stock.ts'
import { enqueueProductEvent } from './product-payload.ts'
import { ProductRepository } from './product-repository.ts'
import type { ProductRow } from './product-row.ts'
import { normalizeBarcodes, normalizePriceLevels, requestedFields } from './requested-product.ts'
import { mapSafeProduct } from './safe-product.ts'
import { insertProduct, replacePriceLevels, updateProduct, writeProductImage } from './write-product.ts'

/** Products are disabled, never deleted. */
export class ProductService {
  readonly #db: Db
  readonly #products: ProductRepository

  constructor(db: Db) {
    this.#db = db
    this.#products = new ProductRepository(db)
  }

  list(query: ProductListQuery): ProductListResult {
    const { page, pageSize } = query
    const { items, total } = this.#products.list(query)
    return { items: items.map(mapSafeProduct), total, page, pageSize }
  }

  getById(productId: string): SafeProductSummary {
    return mapSafeProduct(this.#existing(productId))
  }

  /**
   * An unknown id gives null, just like a product without an image; it isn't refused as in
   * `getById`.
   */
  getImage(productId: string): ProductImageResult | null {
    const { imageMimeType, imageData } = this.#products.getImageData(productId) ?? {}
    return imageMimeType && imageData ? { productId, mimeType: imageMimeType, data: imageData } : null
  }

  /** The active product that a scanned or typed code stands for. */
  findByBarcode(barcode: string): SafeProductSummary | null {
    for (const candidate of barcodeLookupCandidates(barcode)) {
      const product = this.#products.findByBarcode(candidate)
      // A disabled match doesn't end the search, as another form of the code may belong to an
      // active product: '123456789012' goes on to '0123456789012'.
      if (product?.isActive) return mapSafeProduct(product)
    }
    return null
  }

  create(input: CreateProductInput, actor: AuthenticatedUser): SafeProductSummary {
    return this.#db.transaction(tx => {
      checkProduct(tx, input)
      const fields = requestedFields(input, uniformVatBps(tx))
      const { sku, name, purchasePriceCents } = fields
      const id = insertProduct(tx, fields, normalizeBarcodes(input.barcodes))
      writeDetails(tx, id, input)
      // The opening stock is valued at the purchase price in cents that `requestedFields` worked
      // out, not at the price as entered.
      openStock(tx, id, { ...input, unitCostCents: purchasePriceCents, actorUserId: actor.id })
      recordChange(tx, {
        actor,
        action: 'product.create',
        entity: 'Product',
        entityId: id,
        newValue: { sku, name, initialStock: input.initialStock ?? 0 },
      })
      enqueueProductEvent(tx, id, 'created')
      // This reads through `#db` rather than `tx`, so it relies on `#db` seeing what the open
      // transaction has written; otherwise the new product would be refused as not found.
      return this.getById(id)
    })
  }

  /** Leaves the stock alone. */
  update(input: UpdateProductInput, actor: AuthenticatedUser): SafeProductSummary {
    const { productId: id } = input
    return this.#db.transaction(tx => {
      // Must be read before the write: it supplies the old values for the change record and the
      // stored product that `requestedFields` starts from.
      const before = this.#existing(id)
      checkProduct(tx, input, id)
      // The row holds this flag as 0 or 1, while the product fields have a boolean.
      const hasPurchasePrice = Boolean(before.hasPurchasePrice)
      const fields = requestedFields(input, uniformVatBps(tx), { ...before, hasPurchasePrice })
      updateProduct(tx, id, fields, normalizeBarcodes(input.barcodes))
      writeDetails(tx, id, input)
      recordChange(tx, {
        actor,
        action: 'product.update',
        entity: 'Product',
        entityId: id,
        oldValue: auditedFields(before),
        newValue: auditedFields(fields),
      })
      enqueueProductEvent(tx, id, 'updated')
      return this.getById(id)
    })
  }

  setActive(id: string, isActive: boolean, actor: AuthenticatedUser): SafeProductSummary {
    return this.#db.transaction(tx => {
      const before = this.#existing(id)
      // There is no shortcut for a product already in the requested state: it is written, recorded
      // and sent again, with equal old and new values.
      updateProduct(tx, id, { isActive })
      recordChange(tx, {
        actor,
        action: isActive ? 'product.enable' : 'product.disable',
        entity: 'Product',
        entityId: id,
        oldValue: { isActive: Boolean(before.isActive) },
        newValue: { isActive },
      })
      enqueueProductEvent(tx, id, 'updated')
      return this.getById(id)
    })
  }

  #existing(id: string): ProductRow {
    const product = this.#products.findById(id)
    if (!product) throw notFound(catalogMessages.productNotFound)
    return product
  }
}

/** Replaces the price levels; the image is kept unless the request sets or clears it. */
function writeDetails(tx: Tx, id: string, input: CreateProductInput | UpdateProductInput): void {
  const { priceLevels, imageData, imageMimeType = null } = input
  replacePriceLevels(tx, id, normalizePriceLevels(priceLevels))
  // Undefined leaves the stored image alone, null or empty data removes it, and other data
  // replaces it.
  if (imageData !== undefined)
    writeProductImage(tx, id, imageData ? { mimeType: imageMimeType, data: imageData } : null)
}

type Audited = Pick<ProductRow, 'sku' | 'name' | 'sellingPriceCents'>
/**
 * Fits both the stored row and the fields to be written, so old and new values have the same
 * shape. An update that changes only the brand, say, is recorded with the same three values on
 * both sides.
 */
const auditedFields = ({ sku, name, sellingPriceCents }: Audited) => ({ sku, name, sellingPriceCents })
