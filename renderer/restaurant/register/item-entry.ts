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
  /** By item: the last tap that was made before its chooser was cancelled. */
  const cancelledUpTo = new Map<string, number>()
  let taps = 0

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
    turn: number,
    code?: string,
  ): Promise<boolean> {
    // one "Cancel" also ends the impatient taps on the same item that wait behind it
    if (turn <= (cancelledUpTo.get(item.id) ?? 0)) return true
    const groups = await loading
    // added without its required options, the item would be sold for too little
    if (!groups)
      return refuse(cafeRegister.optionsFailed, resolveProductDisplayName(item, currentDirection()))
    const options = groups.length > 0 ? await choose(item, groups) : []
    if (options) return addToCart(item, { modifiers: options, code })
    cancelledUpTo.set(item.id, taps)
    return true
  }

  function refuse(reason: Label, about: string): false {
    keepNotice(reason, about)
    return false
  }

  function nextTurn(): number {
    clearError()
    return ++taps
  }

  function tap(item: SafeProductSummary): void {
    const turn = nextTurn()
    const loading = groupsOf(item.id)
    addInTurn(() => add(item, loading, turn))
  }

  function scan(code: string): void {
    const turn = nextTurn()
    const asked = findByBarcode(code).then(
      found => {
        if (!found?.isActive || found.itemKind !== 'sale') return () => refuse(cafeRegister.noSaleItem, code)
        const loading = groupsOf(found.id)
        return () => add(found, loading, turn, code)
      },
      () => () => refuse(cafeRegister.lookUpFailed, code),
    )
    addInTurn(async () => (await asked)())
  }

  /** Asks for the item's options while the finger is still down. */
  const touch = (item: SafeProductSummary): void => void groupsOf(item.id)
  const forgetOptions = (): void => optionCache.clear()
  return { touch, tap, scan, forgetOptions }
}
