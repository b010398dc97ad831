/*
 * Turns one CSV row into a product with a balance of 0. The cells pass through the same input
 * schema as a created product, then category and brand names are resolved to ids, and last the
 * product, its barcodes and its balance are written in one transaction. A row that can't be used
 * throws.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import { effectiveTaxRateBps, grossFromNet } from '#common/vat.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { createProductInputSchema } from '#contract/products.ts'
import type { Db } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { BrandRepository } from '../references/brand-repository.ts'
import { CategoryRepository } from '../references/category-repository.ts'
import { UnitRepository } from '../references/unit-repository.ts'
import { changeBalance } from '../stock/balance.ts'
import { assertBarcodesAvailable } from './check-product.ts'
import { ProductRepository } from './product-repository.ts'
import { normalizeBarcodes, requestedFields } from './requested-product.ts'
import { insertProduct, replaceBarcodes } from './write-product.ts'

/** Gives an empty text for a cell that isn't there. */
type CellOf = (column: string) => string

/** Creates the product of a row, under the rules of the product form. */
export function importPlainRow(db: Db, cellOf: CellOf, skipExisting: boolean): 'created' | 'skipped' {
  const sku = cellOf('sku')
  if (!sku) throw refusal('SKU is required.')
  // Looked up before the other cells are read: with `skipExisting`, a known SKU is skipped even if
  // the rest of its row is invalid.
  if (new ProductRepository(db).findBySku(sku)) {
    if (skipExisting) return 'skipped'
    throw refusal('SKU already exists.')
  }
  const taxRateBps = uniformVatBps(db)
  // Comes before the category and brand steps, so that a row with an invalid cell creates neither.
  const product = readProduct(db, cellOf, taxRateBps)
  // these stay, even if the row fails after all
  const categoryId = idOf(db, new CategoryRepository(db), cellOf('category'))
  const brandId = idOf(db, new BrandRepository(db), cellOf('brand'))
  db.transaction(tx => {
    const barcodes = normalizeBarcodes(product.barcodes)
    // SKU and unit have been checked by now, which leaves the barcodes.
    assertBarcodesAvailable(tx, barcodes)
    const id = insertProduct(tx, requestedFields({ ...product, categoryId, brandId }, taxRateBps))
    replaceBarcodes(tx, id, barcodes)
    changeBalance(tx, id, 0)
  })
  return 'created'
}

function readProduct(db: Db, cellOf: CellOf, taxRateBps: number) {
  const unit = new UnitRepository(db).findBySymbol(cellOf('unit'))
  if (!unit?.isActive) throw refusal(`Unit symbol "${cellOf('unit')}" was not found.`)
  // One cell may hold several barcodes: "111||222" gives two, as blank parts are dropped, and an
  // empty cell gives none.
  const codes = cellOf('barcode')
    .split('|')
    .filter(code => code.trim())
  // A minimum that is blank or no number becomes 0. A blank maximum becomes null, but one that is
  // no number reaches the schema as NaN.
  const parsed = createProductInputSchema.safeParse({
    sku: cellOf('sku'),
    name: cellOf('name'),
    unitId: unit.id,
    purchasePrice: priceIn(cellOf('purchaseprice')),
    // the file gives it before VAT
    sellingPrice: grossFromNet(priceIn(cellOf('sellingprice')), effectiveTaxRateBps('S', taxRateBps)),
    minStock: Number(cellOf('minstock')) || 0,
    maxStock: cellOf('maxstock') ? Number(cellOf('maxstock')) : null,
    barcodes: codes.map(barcode => ({ barcode })),
  })
  if (parsed.success) return parsed.data
  // Only the first issue is reported, its path before its message, as in "barcodes: 0: barcode: "
  // and the text.
  const [issue] = parsed.error.issues
  throw refusal([...(issue?.path ?? []), issue?.message].join(': '))
}

/** Refuses what is no number, a blank cell included. */
const priceIn = (cell: string): number => fromCents(toCents(cell ? Number(cell) : Number.NaN))

function idOf(db: Db, references: BrandRepository | CategoryRepository, name: string): string | null {
  if (!name) return null
  // An unknown name is created in a transaction of its own, apart from the product's.
  const { id } = references.findByName(name) ?? db.transaction(tx => references.create(tx, { name }))
  return id
}

const refusal = (message: string) => new AuthDomainError('VALIDATION_FAILED', message)
