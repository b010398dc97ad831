import { useRef } from 'react'

/** Remembers what opened a dialog, and gives the focus back to it. */
export function useReturnFocus(isOpen: boolean): () => void {
  const opener = useRef<HTMLElement>(null)
  const wasOpen = useRef(false)
  if (isOpen && !wasOpen.current) opener.current = focusedOpener()
  wasOpen.current = isOpen
  return () => {
    const isThere = opener.current?.isConnected
    ;(isThere ? opener.current : document.querySelector('main'))?.focus()
  }
}

/** An item of a menu is gone when the dialog closes: the button that opened the menu stands for it. */
function focusedOpener(): HTMLElement | null {
  const focused = document.activeElement
  const menuButton = focused?.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  if (menuButton) return document.getElementById(menuButton)
  return focused instanceof HTMLElement ? focused : null
}
