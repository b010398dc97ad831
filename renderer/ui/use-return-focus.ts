import { useRef } from 'react'

/** Remembers the element that opened a dialog; the returned function restores the focus to it. */
export function useReturnFocus(isOpen: boolean): () => void {
  const opener = useRef<HTMLElement>(null)
  const wasOpen = useRef(false)
  if (isOpen && !wasOpen.current) opener.current = focusedOpener()
  wasOpen.current = isOpen
  return () => {
    // this dialog has given way to another one, which keeps the focus
    const successor = document.activeElement?.closest('[role="dialog"]')
    if (successor && !successor.contains(opener.current)) return
    const isThere = opener.current?.isConnected
    ;(isThere ? opener.current : document.querySelector('main'))?.focus()
  }
}

/** A menu item is unmounted by the time the dialog closes, so use the menu's trigger instead. */
function focusedOpener(): HTMLElement | null {
  const focused = document.activeElement
  const menuButton = focused?.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  if (menuButton) return document.getElementById(menuButton)
  return focused instanceof HTMLElement ? focused : null
}
