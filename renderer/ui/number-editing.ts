import { type EditedText, typedNumber } from './typed-number.ts'

/**
 * Keeps a field's text a number that `clean` accepts, and the caret where the person works. What is typed or pasted
 * is tidied before it goes in, by the browser's own editing command: after a text that a script has set, Ctrl+Z puts
 * together numbers that nobody has typed.
 */
export function numberEditing(clean: (text: string) => string) {
  const typed = typedNumber(clean)
  let textAtFocus = ''
  const beforeInput = (event: InputEvent) => {
    const field = event.target
    if (!(field instanceof HTMLInputElement) || !event.cancelable) return
    // further back lies what was typed before the field was left, which has set its text
    if (event.inputType === 'historyUndo' && field.value === textAtFocus) event.preventDefault()
    const edited = textAfter(event, field)
    if (!edited) return
    const tidied = typed.edit(edited)
    if (tidied.text === edited.text) return
    event.preventDefault()
    replaceText(field, tidied)
  }
  return {
    /** React knows no such event for every edit. */
    listenTo(field: HTMLInputElement): void {
      textAtFocus = field.value
      field.addEventListener('beforeinput', beforeInput)
    },
    /** For what can't be tidied before, such as the keyboard of a phone. */
    tidy(field: HTMLInputElement): void {
      const { value, selectionStart, selectionEnd } = field
      const { text, caret } = typed.edit({ text: value, caret: selectionEnd ?? value.length })
      // Ctrl+Z selects what it brings back, and the next key would replace a part of the number
      const isPartSelected = selectionStart !== 0 && selectionStart !== selectionEnd
      if (text !== value) field.value = text
      if (text !== value || isPartSelected) field.setSelectionRange(caret, caret)
    },
    caretMoved({ selectionStart, value }: HTMLInputElement): void {
      if (selectionStart !== value.length) typed.forget()
    },
    forget: typed.forget,
  }
}

/** What the browser would make of the edit; undefined where that needs no tidying, or can't be told. */
function textAfter({ inputType, data }: InputEvent, field: HTMLInputElement): EditedText | undefined {
  const { value, selectionStart, selectionEnd } = field
  const start = selectionStart ?? value.length
  const end = selectionEnd ?? value.length
  if (inputType === 'deleteContentBackward' && start === value.length)
    return { text: value.slice(0, -1), caret: value.length - 1 }
  if (data === null || inputType === 'insertFromDrop') return undefined
  const before = value.slice(0, start) + data
  return { text: before + value.slice(end), caret: before.length }
}

/** Replaces only what differs, because undoing selects what it brings back. */
function replaceText(field: HTMLInputElement, { text, caret }: EditedText): void {
  const { value } = field
  const behind = text.slice(caret)
  const kept = value.endsWith(behind) ? behind.length : 0
  const shorter = Math.min(value.length, text.length) - kept
  let from = 0
  while (from < shorter && value[from] === text[from]) from++
  const inserted = text.slice(from, text.length - kept)
  field.setSelectionRange(from, value.length - kept)
  if (text !== value) document.execCommand(inserted ? 'insertText' : 'delete', false, inserted)
  field.setSelectionRange(caret, caret)
}
