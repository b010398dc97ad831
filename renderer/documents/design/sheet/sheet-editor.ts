import {
  type DemoPayment,
  mountInput,
  mountPaymentChips,
  mountRemoveButtons,
  PAYMENT_METHODS,
} from './sheet-controls.ts'
import type { SheetLayout } from './sheet-layouts.ts'

/** Makes a row appear in the document while it has no value, so that it can be typed into. */
export const PLACEHOLDER = '…'

/** The panel's side of the editor: it holds the values, and rebuilds the document after each change. */
export interface SheetOwner {
  readonly paymentMethod: DemoPayment
  readonly textOf: (key: string) => string
  readonly onInput: (key: string, text: string) => void
  readonly onPaymentChange: (method: DemoPayment) => void
  readonly onRemoveLine: (index: number) => void
}

/** Turns the fields of a shown document into inputs. */
export function mountSheetControls(page: Document, layout: SheetLayout, owner: SheetOwner): void {
  const slots = layout.collectSlots(page)
  if (slots.length === 0) return
  if (!page.getElementById(layout.styleId))
    page.head.append(
      Object.assign(page.createElement('style'), { id: layout.styleId, textContent: layout.style }),
    )
  for (const slot of slots) mountInput(slot, owner.textOf(slot.key))
  mountRemoveButtons([...page.querySelectorAll(layout.productCells)])
  mountPaymentChips(page, owner.paymentMethod)
}

/** Listens on the document, which outlives its inputs. Returns the way to stop. */
export function listenToSheet(page: Document, owner: () => SheetOwner): () => void {
  const listening = new AbortController()
  function onField<Type extends keyof DocumentEventMap>(
    type: Type,
    listener: (field: HTMLInputElement, key: string, event: DocumentEventMap[Type]) => void,
  ): void {
    const onEvent = (event: DocumentEventMap[Type]) => {
      const field = closest<HTMLInputElement>(event, 'input[data-tkey]')
      if (field?.dataset.tkey) listener(field, field.dataset.tkey, event)
    }
    page.addEventListener(type, onEvent, { signal: listening.signal })
  }

  onField('input', (field, key) => owner().onInput(key, field.value))
  onField('click', selectPlaceholder)
  onField('focusout', (field, key) => {
    // still the active element when only the window lost the focus
    if (page.activeElement !== field) field.value = owner().textOf(key)
  })
  onField('keydown', (field, _, event) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    field.blur()
  })
  page.addEventListener('click', event => reportButton(event, owner()), { signal: listening.signal })
  return () => listening.abort()
}

/** So that typing replaces the placeholder, and doesn't add to it. */
export function selectPlaceholder(field: HTMLInputElement): void {
  const { value } = field
  if (value.endsWith(PLACEHOLDER)) field.setSelectionRange(value.length - 1, value.length)
}

function reportButton(event: Event, owner: SheetOwner): void {
  const button = closest<HTMLButtonElement>(event, 'button')
  const method = PAYMENT_METHODS.find(method => method === button?.dataset.pay)
  if (method) owner.onPaymentChange(method)
  else if (button?.dataset.rmline) {
    // the shown rows keep their old line numbers until the rebuild, so an edit would hit the wrong line
    button.closest('tbody')?.setAttribute('inert', '')
    owner.onRemoveLine(Number(button.dataset.rmline))
  }
}

// no `instanceof`: the frame's elements are of its own window's classes
const closest = <Found extends Element>({ target }: Event, selector: string): Found | null | undefined =>
  (target as Partial<Element> | null)?.closest?.<Found>(selector)
