import type { SaleStatus } from '#contract/sale-record.ts'
import { addedLines } from '#renderer/sales/cart/added-lines.ts'
import { type RegisterState, registerStore } from '#renderer/sales/cart/register-store.ts'
import type { SuspendedSale } from '#renderer/sales/cart/resumed-sale.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { currentDirection, type Label, shellLabel } from '#renderer/ui/language.ts'
import type { Order } from './order-board.ts'
import { orderLabels } from './order-labels.ts'
import { headingOf } from './order-place.ts'

interface Resuming {
  readonly order: Pick<
    Order,
    'id' | 'saleId' | 'label' | 'tableCode' | 'tableId' | 'orderType' | 'destination'
  >
  mayReplaceCart(): Promise<boolean>
  readSale(): Promise<SuspendedSale & { readonly status: SaleStatus }>
  /** Whoever has gone to another page meanwhile is left there, with their cart. */
  isPageOpen(): boolean
}

/** Opens a suspended sale at the register, or returns why it can't be. */
export async function resumeSale(resuming: Resuming): Promise<Label | undefined> {
  const cart = registerStore.getState()
  const { order } = resuming
  const openRegister = () => useShellStore.getState().setCurrentRouteId('register')
  // it is in the cart already, perhaps with what the cashier has added
  if (cart.activeSaleId !== null && cart.activeSaleId === order.saleId) {
    openRegister()
    return
  }
  if (hasGoodsToPay(cart) && !(await resuming.mayReplaceCart())) return
  const sale = await resuming.readSale()
  if (sale.status === 'cancelled') return orderLabels.saleCancelled
  if (sale.status !== 'suspended') return orderLabels.alreadyInvoiced
  if (!resuming.isPageOpen()) return
  const { orderType, tableId, tableCode } = order
  const label = shellLabel(headingOf(order), currentDirection())
  cart.loadSuspendedSale(sale, { label, orderType, tableId, tableCode })
  openRegister()
}

/** Of a ticket that can no longer be sold, only what was added to it is still to be paid. */
const hasGoodsToPay = (cart: RegisterState): boolean =>
  (cart.ticketEnd ? addedLines(cart) : cart.lines).length > 0
