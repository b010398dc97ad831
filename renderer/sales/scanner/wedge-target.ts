type TextField = HTMLInputElement | HTMLTextAreaElement

/** Where a key lands. "untouched" elements use typed letters themselves; "plain" ones take no text. */
export type WedgeTarget =
  | { readonly kind: 'barcode-field' | 'other-field'; readonly field: TextField }
  | { readonly kind: 'plain' | 'untouched' }

const NON_TEXT_INPUT_TYPES = new Set('checkbox radio button submit reset image file range color'.split(' '))

export function classifyWedgeTarget(target: EventTarget | null, barcodeFieldId?: string): WedgeTarget {
  if (target instanceof HTMLInputElement) {
    if (NON_TEXT_INPUT_TYPES.has(target.type)) return { kind: 'plain' }
    return { kind: target.id === barcodeFieldId ? 'barcode-field' : 'other-field', field: target }
  }
  if (target instanceof HTMLTextAreaElement) return { kind: 'other-field', field: target }
  const isEditable = target instanceof HTMLElement && target.isContentEditable
  return { kind: isEditable || target instanceof HTMLSelectElement ? 'untouched' : 'plain' }
}

/** Sets the text as if it had been typed, so that the screen's state follows. */
function setFieldValue(field: TextField, text: string): void {
  // the browser's own setter: after the one that React puts on the element, React ignores the event
  Reflect.set(Object.getPrototypeOf(field), 'value', text, field)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

export function insertAtCaret(field: TextField, character: string): void {
  const { value } = field
  const start = field.selectionStart ?? value.length
  setFieldValue(field, value.slice(0, start) + character + value.slice(field.selectionEnd ?? start))
  field.setSelectionRange(start + 1, start + 1)
}

/** Remembers a field's text and selection; the returned function puts them back. */
export function snapshotOf(field: TextField): () => void {
  const { value, selectionStart, selectionEnd } = field
  return () => {
    if (!field.isConnected) return
    setFieldValue(field, value)
    if (selectionStart !== null) field.setSelectionRange(selectionStart, selectionEnd)
  }
}
