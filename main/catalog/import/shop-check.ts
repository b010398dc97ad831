import { AuthDomainError } from '#contract/domain-error.ts'
import { labelOf } from '#contract/messages/message.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportFieldValues } from '#contract/product-import.ts'
import type { Reader } from '#main/runtime/index.ts'
import { takenBarcodes } from '../products/write-product.ts'
import { balanceOf } from '../stock/balance.ts'
import type { Finding } from './check-row.ts'
import { type PreparedRow, prepareRow, type RowRules } from './prepare-row.ts'

/** Checks a file's rows against the shop as it will be when the import reaches them. */
export class ShopCheck {
  readonly #db: Reader
  readonly #rules: RowRules
  /** Whether each barcode that earlier rows give or take away will belong to a product. */
  readonly #isTaken = new Map<string, boolean>()
  #changedStocks = 0

  constructor(db: Reader, rules: Omit<RowRules, 'takenBarcodes'>) {
    this.#db = db
    this.#rules = {
      ...rules,
      takenBarcodes: (_, codes, productId) =>
        codes.filter(code => this.#isTaken.get(code) ?? takenBarcodes(db, [code], productId).length > 0),
    }
  }

  /** How many existing products will have another stock. */
  get changedStocks(): number {
    return this.#changedStocks
  }

  /** Takes the rows in the order of the file; one that has errors of its own is left out. */
  findingsOf(values: ProductImportFieldValues): Finding[] {
    try {
      const row = prepareRow(this.#db, values, this.#rules)
      if ('skipped' in row) return [{ status: 'valid', label: row.skipped }]
      this.#expect(row)
      const { takenBarcode } = row
      // one that an earlier row takes is found as repeated in the file
      if (!takenBarcode || this.#isTaken.get(takenBarcode)) return []
      return [{ status: 'warning', label: labelOf(importMessages.barcodeTaken, takenBarcode) }]
    } catch (failure) {
      if (failure instanceof AuthDomainError) return [{ status: 'error', label: failure.label }]
      throw failure
    }
  }

  #expect({ stored, barcodes, quantity }: PreparedRow): void {
    for (const code of stored?.barcodes ?? []) if (!barcodes.includes(code)) this.#isTaken.set(code, false)
    for (const code of barcodes) if (!stored?.barcodes.includes(code)) this.#isTaken.set(code, true)
    if (stored && quantity !== undefined && quantity !== balanceOf(this.#db, stored.id)) this.#changedStocks++
  }
}
