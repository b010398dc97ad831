import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ProductModifierLink } from '#contract/modifiers.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { addToCart } from '#renderer/sales/cart/add-to-cart.ts'
import type { ChosenOption } from '#renderer/sales/cart/cart-line.ts'
import { keepNotice } from '#renderer/sales/cart/notices.ts'
import type { LookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { currentDirection, type Label } from '#renderer/ui/language.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import { type OptionGroups, usableGroups } from './option-selection.ts'

export type ItemEntry = ReturnType<typeof createItemEntry>

interface ItemEntryNeeds {
  readonly addInTurn: LookUps['addInTurn']
  readonly findByBarcode: (code: string) => Promise<SafeProductSummary | null>
  readonly fetchGroups: (productId: string) => Promise<ProductModifierLink[]>
  /** Opens the option chooser; resolves to undefined when it is cancelled. */
  readonly choose: (item: SafeProductSummary, groups: OptionGroups) => Promise<ChosenOption[] | undefined>
  /** Of what the cashier did before. */
  readonly clearError: () => void
}

/** Puts tapped and scanned items into the cart in the cashier's order, whichever answer comes first. */
export function createItemEntry({
  addInTurn,
  findByBarcode,
  fetchGroups,
  choose,
  clearError,
}: ItemEntryNeeds) {
  const optionCache = new Map<string, Promise<OptionGroups | undefined>>()
  /** By item: when its chooser was last cancelled. */
  const cancelledAt = new Map<string, number>()

  /** Undefined when they can't be loaded; the next tap asks again. */
  function groupsOf(itemId: string): Promise<OptionGroups | undefined> {
    const forget = () => void optionCache.delete(itemId)
    const groups = optionCache.get(itemId) ?? fetchGroups(itemId).then(usableGroups, forget)
    optionCache.set(itemId, groups)
    return groups
  }

  async function add(
    item: SafeProductSummary,
    loading: Promise<OptionGroups | undefined>,
    enteredAt: number,
    code?: string,
  ): Promise<boolean> {
    // one "Cancel" also ends the impatient taps on the same item that wait behind it
    if (enteredAt <= (cancelledAt.get(item.id) ?? 0)) return true
    const groups = await loading
    // added without its required options, the item would be sold for too little
    if (!groups)
      return refuse(cafeRegister.optionsFailed, resolveProductDisplayName(item, currentDirection()))
    const options = groups.length > 0 ? await choose(item, groups) : []
    if (options) return addToCart(item, { enteredAt, modifiers: options, code })
    cancelledAt.set(item.id, performance.now())
    return true
  }

  function refuse(reason: Label, about: string): false {
    keepNotice(reason, about)
    return false
  }

  function tap(item: SafeProductSummary): void {
    clearError()
    const loading = groupsOf(item.id)
    addInTurn(enteredAt => add(item, loading, enteredAt))
  }

  function scan(code: string): void {
    clearError()
    const asked = findByBarcode(code).then(
      found => {
        if (!found?.isActive || found.itemKind !== 'sale') return () => refuse(cafeRegister.noSaleItem, code)
        const loading = groupsOf(found.id)
        return (enteredAt: number) => add(found, loading, enteredAt, code)
      },
      () => () => refuse(cafeRegister.lookUpFailed, code),
    )
    addInTurn(async enteredAt => (await asked)(enteredAt))
  }

  /** Asks for the item's options while the finger is still down. */
  const touch = (item: SafeProductSummary): void => void groupsOf(item.id)
  const forgetOptions = (): void => optionCache.clear()
  return { touch, tap, scan, forgetOptions }
}
