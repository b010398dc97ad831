import type { SaleStatus } from '#contract/sale-record.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import type { SuspendedSale } from '#renderer/sales/cart/resumed-sale.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import type { Label } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'

interface Resuming {
  mayReplaceCart(): Promise<boolean>
  readSale(): Promise<SuspendedSale & { readonly status: SaleStatus }>
  /** Whoever has gone to another page meanwhile is left there, with their cart. */
  isPageOpen(): boolean
}

/** Opens a suspended sale at the register, or returns why it can't be. */
export async function resumeSale(resuming: Resuming): Promise<Label | undefined> {
  if (registerStore.getState().lines.length > 0 && !(await resuming.mayReplaceCart())) return
  const sale = await resuming.readSale()
  if (sale.status === 'cancelled') return orderLabels.saleCancelled
  if (sale.status !== 'suspended') return orderLabels.alreadyInvoiced
  if (!resuming.isPageOpen()) return
  registerStore.getState().loadSuspendedSale(sale)
  useShellStore.getState().setCurrentRouteId('register')
}
