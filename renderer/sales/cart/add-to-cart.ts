import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { limitPassedBy } from './cart-limits.ts'
import { type ChosenOption, lineAfterAdding } from './cart-line.ts'
import { keepNotice, settleNotice } from './notices.ts'
import { registerStore } from './register-store.ts'

/** Adds one unit under its name in the screen's language, unless a limit forbids it. */
export function addToCart(found: SafeProductSummary, modifiers?: readonly ChosenOption[]): void {
  const { lines, addProduct } = registerStore.getState()
  const product = { ...found, name: resolveProductDisplayName(found, currentDirection()), modifiers }
  const limit = limitPassedBy(lineAfterAdding(product, lines), lines)
  if (limit) keepNotice(limit, product.name)
  else {
    addProduct(product)
    settleNotice(product.name)
  }
}
