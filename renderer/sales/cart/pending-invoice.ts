import { useShellStore } from '#renderer/shell/shell-store.ts'

/** In the window's session storage: the sale that the invoices screen opens next. */
const PENDING_KEY = 'orbipos-open-invoice'

export function stashPendingInvoice(saleId: string): void {
  try {
    window.sessionStorage.setItem(PENDING_KEY, saleId)
  } catch {
    // storage is full or blocked: the invoices screen opens on its list
  }
}

/** Switches to the invoices screen, which opens this sale. */
export function openInvoiceInSection(saleId: string): void {
  stashPendingInvoice(saleId)
  useShellStore.getState().setCurrentRouteId('invoices')
}

/** The stashed sale's id, once. */
export function consumePendingInvoice(): string | null {
  try {
    const saleId = window.sessionStorage.getItem(PENDING_KEY)
    window.sessionStorage.removeItem(PENDING_KEY)
    return saleId
  } catch {
    return null // storage is blocked, so nothing was stashed
  }
}
