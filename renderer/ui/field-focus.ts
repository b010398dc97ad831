import type { KeyboardEvent } from 'react'

/** Goes to a field and selects its text, so that typing replaces it. */
export function focusField(field: Element | null | undefined): void {
  if (!(field instanceof HTMLElement)) return
  field.focus({ preventScroll: true })
  if (field instanceof HTMLInputElement)
    field.select()
    // a line comes into view whole
  ;(field.closest('li') ?? field).scrollIntoView({ block: 'nearest' })
}

export const focusFieldById = (id: string): void => focusField(document.getElementById(id))

/**
 * A key handler that makes Enter go on to the next of the `stops` within its element, and to the field
 * `afterLast` when there is none. Enter must not send the form: what it records can't be taken back.
 */
export const enterGoesOn = (stops: string, afterLast?: string) => (event: KeyboardEvent<HTMLElement>) => {
  const { target, currentTarget } = event
  if (event.key !== 'Enter' || !(target instanceof HTMLElement) || !target.matches(FIELDS)) return
  event.preventDefault()
  event.stopPropagation()
  if (event.repeat) return
  const next = [...currentTarget.querySelectorAll(stops)].find(
    stop => target.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING,
  )
  if (next) focusField(next)
  else if (afterLast) focusFieldById(afterLast)
}

export const FIELDS = 'input:not([type=file]), select'

/** The first whose own check has refused its text, such as a date that doesn't exist. */
export const refusedField = (form: HTMLElement): HTMLInputElement | undefined =>
  [...form.querySelectorAll('input')].find(
    ({ willValidate, validity }) => willValidate && validity.customError,
  )
