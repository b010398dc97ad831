import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { limitPassedBy } from './cart-limits.ts'
import { type ChosenOption, lineAfterAdding } from './cart-line.ts'
import { keepNotice, settleNotice } from './notices.ts'
import { registerStore } from './register-store.ts'

interface Entry {
  /** When the item was scanned or tapped, or its code entered. */
  readonly enteredAt: number
  readonly modifiers?: readonly ChosenOption[]
  /** By which it was found. */
  readonly code?: string
}

/** Adds one unit under its name in the screen's language. False: a limit forbids it, and a notice says so. */
export function addToCart(found: SafeProductSummary, entry: Entry): boolean {
  const { enteredAt, modifiers, code = found.sku } = entry
  const { lines, addProduct } = registerStore.getState()
  const product = { ...found, name: resolveProductDisplayName(found, currentDirection()), modifiers }
  const limit = limitPassedBy(lineAfterAdding(product, lines), lines)
  if (limit) {
    keepNotice(limit, product.name)
    return false
  }
  addProduct(product)
  const codes = found.barcodes.map(({ barcode }) => barcode)
  settleNotice([product.name, found.sku, code, ...codes], enteredAt)
  return true
}
