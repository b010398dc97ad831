/*
 * Creates the controls that are put into the document: inputs, remove buttons and payment chips.
 * They have no listeners of their own. Each carries a data attribute, `data-tkey`, `data-rmline`
 * or `data-pay`, by which the listeners on the document recognise it and by which the focus is
 * found again after a rebuild.
 */
import { paymentText, receiptLabel } from '#common/documents/labels.ts'
import type { Direction } from '#common/label.ts'
import { fieldName } from './field-keys.ts'
import type { FieldSlot } from './field-slots.ts'

export const PAYMENT_METHODS = ['cash', 'card'] as const
export type DemoPayment = (typeof PAYMENT_METHODS)[number]

const directionOf = (page: Document): Direction => (page.dir === 'rtl' ? 'rtl' : 'ltr')

export function mountInput({ key, host, kind }: FieldSlot, value: string): void {
  const page = host.ownerDocument
  const input = Object.assign(page.createElement('input'), {
    className: 'tedit-input',
    value,
    dir: kind === 'text' ? 'auto' : 'ltr',
    size: 1, // the default of 20 characters would widen the table's columns
    spellcheck: false,
    autocomplete: 'off',
    ariaLabel: fieldName(key, directionOf(page)),
  })
  input.dataset.tkey = key
  // Only a hint for on-screen keyboards. The type stays text, because a number input can't hold
  // "…" and throws on `setSelectionRange`, which the editor uses.
  if (kind === 'number') input.inputMode = 'decimal'
  // Drops all that the document had written here, so the formatted text gives way to the raw
  // value.
  host.replaceChildren(input)
}

/** The only line can't be removed, so it gets no button. */
export function mountRemoveButtons(productCells: readonly Element[]): void {
  if (productCells.length < 2) return
  for (const [index, cell] of productCells.entries()) {
    const remove = button(cell.ownerDocument, 'trow-remove', '×')
    remove.title = 'حذف الصنف'
    remove.dataset.rmline = String(index)
    cell.append(remove)
  }
}

/** Rewrites the caption of the retail invoice's payment row; a café's has none. */
export function mountPaymentChips(page: Document, active: DemoPayment): void {
  const direction = directionOf(page)
  const chips = PAYMENT_METHODS.flatMap(method => {
    const word = paymentText(method, direction === 'rtl') ?? method
    const chip = button(page, method === active ? 'tpay-chip on' : 'tpay-chip', word)
    chip.dataset.pay = method
    chip.ariaPressed = String(method === active)
    // The chips are inline, so the space keeps them apart and lets the row wrap between them.
    return [chip, ' ']
  })
  // If the document has no such row, the chips are simply not inserted.
  page
    .querySelector('.rl-totals .rl-paid .rl-tk')
    ?.replaceChildren(
      `${receiptLabel('payment', direction)}: `,
      ...chips,
      `/ ${receiptLabel('paid', direction)} / ${receiptLabel('change', direction)}`,
    )
}

const button = (page: Document, className: string, textContent: string): HTMLButtonElement =>
  Object.assign(page.createElement('button'), { type: 'button', className, textContent })
