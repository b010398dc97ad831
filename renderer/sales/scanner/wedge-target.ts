type TextField = HTMLInputElement | HTMLTextAreaElement

/**
 * Where a key lands. "plain" elements take no text, a "choice" picks its option by the typed letters, and the reader
 * stays away from what is "untouched".
 */
export type WedgeTarget =
  | { readonly kind: 'barcode-field' | 'code-field'; readonly field: TextField }
  | {
      readonly kind: 'other-field' | 'choice' | 'plain' | 'untouched'
      /** Gets back what it held before a scan. */
      readonly field?: TextField | HTMLSelectElement
    }

const NON_TEXT_INPUT_TYPES = new Set('checkbox radio button submit reset image file range color'.split(' '))

export function classifyWedgeTarget(
  target: EventTarget | null,
  barcodeFieldId?: string,
  leavesSearches = false,
): WedgeTarget {
  if (target instanceof HTMLInputElement) {
    if (NON_TEXT_INPUT_TYPES.has(target.type)) return { kind: 'plain' }
    if (target.id === barcodeFieldId) return { kind: 'barcode-field', field: target }
    if (leavesSearches && (target.type === 'search' || target.role === 'combobox'))
      return { kind: 'untouched' }
    if (target.dataset.keepsScan !== undefined) return { kind: 'code-field', field: target }
    return { kind: 'other-field', field: target }
  }
  if (target instanceof HTMLTextAreaElement) return { kind: 'other-field', field: target }
  if (!(target instanceof HTMLElement)) return { kind: 'plain' }
  const list = target.closest('select') // an open one has the focus in its options
  if (list) return { kind: 'choice', field: list }
  if (target.role?.startsWith('menu')) return { kind: 'other-field' } // finds its items by their first letters
  return { kind: target.isContentEditable ? 'untouched' : 'plain' }
}

/** Sets the text as if it had been typed, so that the screen's state follows. */
function setFieldValue(field: TextField | HTMLSelectElement, text: string): void {
  // the browser's own setter: after the one that React puts on the element, React ignores the event
  Reflect.set(Object.getPrototypeOf(field), 'value', text, field)
  field.dispatchEvent(new Event(field instanceof HTMLSelectElement ? 'change' : 'input', { bubbles: true }))
}

export function insertAtCaret(field: TextField, character: string): void {
  const { value } = field
  const start = field.selectionStart ?? value.length
  setFieldValue(field, value.slice(0, start) + character + value.slice(field.selectionEnd ?? start))
  field.setSelectionRange(start + 1, start + 1)
}

/** What each field for a code holds since its last scan. */
const scannedTexts = new WeakMap<TextField, string>()

/** It is empty, or its text is an earlier scan or selected as a whole. */
export const awaitsCode = (field: TextField): boolean =>
  field.value === (scannedTexts.get(field) ?? '') ||
  (field.selectionStart === 0 && field.selectionEnd === field.value.length)

/** For a field that keeps its scans. The returned function makes the new code replace the last scan's, if it is there. */
export function codeKeeperOf(field: TextField): (code: string) => void {
  const holdsScan = scannedTexts.get(field) === field.value
  return code => {
    if (holdsScan && field.value !== code) setFieldValue(field, code)
    scannedTexts.set(field, field.value)
    field.select()
  }
}

/** Remembers a field's text and selection, or what is chosen; the returned function puts them back. */
export function snapshotOf(field: TextField | HTMLSelectElement): () => void {
  const { value } = field
  if (field instanceof HTMLSelectElement)
    return () => {
      if (field.value !== value) setFieldValue(field, value)
    }
  const { selectionStart, selectionEnd } = field
  return () => {
    if (!field.isConnected) return
    setFieldValue(field, value)
    if (selectionStart !== null) field.setSelectionRange(selectionStart, selectionEnd)
  }
}
