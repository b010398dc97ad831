import { toCents } from '#common/decimal.ts'
import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { Db } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'
import { assertBarcodesAvailable } from '../products/check-product.ts'
import { insertProduct } from '../products/write-product.ts'
import { changeBalance } from '../stock/balance.ts'
import { isNumber, parseBarcodeCell } from './cells.ts'
import { findingsOf, isError } from './check-row.ts'
import { ImportReferences } from './import-references.ts'
import { importedBarcodes, primaryFirst } from './imported-barcodes.ts'
import { importedFields, withReferences } from './imported-fields.ts'
import { findStoredProduct } from './stored-product.ts'

/** Returns an empty string for a missing cell. */
type CellOf = (column: string) => string

/** Creates the product of a row, without any stock. */
export function importPlainRow(db: Db, cellOf: CellOf, skipExisting: boolean): 'created' | 'skipped' {
  const sku = cellOf('sku')
  if (!sku) throw refusal(importMessages.skuMissing)
  if (findStoredProduct(db, sku)) {
    if (skipExisting) return 'skipped'
    throw refusal(importMessages.skuExists)
  }
  const values = {
    sku,
    name: cellOf('name'),
    unit: cellOf('unit'),
    purchasePrice: cellOf('purchaseprice'),
    sellingPrice: cellOf('sellingprice'),
    category: cellOf('category'),
    brand: cellOf('brand'),
    barcode: cellOf('barcode'),
    minStock: isNumber(cellOf('minstock')) ? cellOf('minstock') : '',
    maxStock: cellOf('maxstock'),
  }
  // first, with the messages that callers of this format expect
  for (const price of [values.purchasePrice, values.sellingPrice]) {
    if (!price || !Number.isFinite(Number(price))) throw refusal(importMessages.priceNotNumber)
    toCents(Number(price)) // throws for one that is too large to be counted
  }
  const error = findingsOf(values).find(isError)
  if (error) throw refusal(error.label)
  const barcodes = primaryFirst(importedBarcodes(parseBarcodeCell(values.barcode), []))
  assertBarcodesAvailable(db, barcodes)

  // a transaction of its own: a new category or brand stays even if writing the product fails
  const fields = db.transaction(tx => {
    const references = new ImportReferences(tx)
    const read = importedFields(values, undefined, { references, taxRateBps: uniformVatBps(tx) })
    return withReferences(tx, read, values, references)
  })
  db.transaction(tx => {
    const id = insertProduct(tx, fields, barcodes)
    changeBalance(tx, id, 0)
  })
  return 'created'
}
