/*
 * Turns the typed fields of the stock dialog into the one inventory request that its mode calls
 * for. Quantity and notes are prepared once for all modes, then the switch picks the call and adds
 * what only that mode needs. The promise of the call goes back to the caller, and a refusal with
 * it.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { WriteOffStockInput } from '#contract/inventory.ts'
import { inventory } from './inventory-labels.ts'

/**
 * The type follows from this list. A mode added here needs a title and a case in the switch too.
 */
export const ACTION_MODES = ['receive', 'issue', 'adjust', 'writeoff'] as const
export type ActionMode = (typeof ACTION_MODES)[number]

export const modeTitles = {
  receive: inventory.receive,
  issue: inventory.issue,
  adjust: inventory.adjust,
  writeoff: inventory.writeOff,
}

/** The dialog's fields, as they are typed. */
export interface StockActionForm {
  readonly productId: string
  readonly quantity: string
  readonly unitCost: string
  readonly producedAt: string
  readonly expiresAt: string
  readonly batchNumber: string
  readonly type: WriteOffStockInput['type']
  readonly notes: string
}

export function sendStockAction(mode: ActionMode, form: StockActionForm, key: string): Promise<unknown> {
  // an emptied field isn't 0, which would take all goods off the stock
  const quantity = form.quantity === '' ? Number.NaN : Number(form.quantity)
  const goods = { productId: form.productId, quantity }
  const notes = form.notes || null
  switch (mode) {
    case 'receive':
      // An empty cost spreads false, which adds no field at all, while '2.5' adds unitCost 2.5.
      return ipcClient.inventory.receive(
        {
          ...goods,
          // without one, the service takes the product's purchase price
          ...(form.unitCost !== '' && { unitCost: Number(form.unitCost) }),
          producedAt: form.producedAt || null,
          expiresAt: form.expiresAt || null,
          batchNumber: form.batchNumber.trim() || null,
          notes,
        },
        key,
      )
    case 'issue':
      return ipcClient.inventory.issue({ ...goods, notes }, key)
    case 'adjust':
      // Here the quantity is the counted total: 4 with 10 in stock makes a change of −6.
      return ipcClient.inventory.adjust({ ...goods, reason: notes }, key)
    case 'writeoff':
      return ipcClient.inventory.writeOff({ ...goods, type: form.type, notes }, key)
  }
}
