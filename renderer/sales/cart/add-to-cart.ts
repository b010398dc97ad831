import type { SafeProductSummary } from '#contract/products.ts'
import { resolveProductDisplayName } from '#renderer/catalog/product-display-name.ts'
import { currentDirection, type Label } from '#renderer/ui/language.ts'
import { limitPassedBy } from './cart-limits.ts'
import { type ChosenOption, lineAfterAdding } from './cart-line.ts'
import { registerStore } from './register-store.ts'

/** Adds one unit under its name in the screen's language, or returns the limit that forbids it. */
export function addToCart(found: SafeProductSummary, modifiers?: readonly ChosenOption[]): Label | undefined {
  const { lines, addProduct } = registerStore.getState()
  const product = { ...found, name: resolveProductDisplayName(found, currentDirection()), modifiers }
  const limit = limitPassedBy(lineAfterAdding(product, lines), lines)
  if (!limit) addProduct(product)
  return limit
}
