const CONTROL_MARKS = ['data-tkey', 'data-pay', 'data-rmline']

/**
 * Puts a rebuilt document in place of the shown one, and lets typing go on where it was. It happens in one
 * step: reloading the frame would lose the keys that are pressed meanwhile.
 */
export function replaceSheet(page: Document, html: string, mountControls: () => void): void {
  const next = new DOMParser().parseFromString(html, 'text/html')
  const restoreFocus = rememberFocus(page)
  page.documentElement.lang = next.documentElement.lang
  page.dir = next.dir
  const [style, nextStyle] = [page, next].map(one => one.querySelector('style'))
  if (style && nextStyle && style.textContent !== nextStyle.textContent) style.replaceWith(nextStyle)
  page.body.replaceWith(next.body)
  mountControls()
  restoreFocus()
}

function rememberFocus(page: Document): () => void {
  const { activeElement } = page
  const mark = CONTROL_MARKS.find(mark => activeElement?.hasAttribute(mark))
  if (!mark || document.activeElement !== page.defaultView?.frameElement) return () => {}
  const selector = `[${mark}="${activeElement?.getAttribute(mark)}"]`
  if (mark !== 'data-tkey')
    return () => page.querySelector<HTMLElement>(selector)?.focus({ preventScroll: true })

  // only inputs carry this mark
  const { value, selectionStart, selectionEnd, selectionDirection } = activeElement as HTMLInputElement
  return () => {
    const field = page.querySelector<HTMLInputElement>(selector)
    if (!field) return
    // as typed, not as read: "12." must not become "12" before its decimals follow
    field.value = value
    field.focus({ preventScroll: true })
    field.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? undefined)
  }
}
