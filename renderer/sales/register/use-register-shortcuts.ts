import { useLayoutEffect, useRef } from 'react'
import { classifyWedgeTarget } from '../scanner/wedge-target.ts'
import { BARCODE_FIELD_ID } from './register-fields.ts'
import { type Shortcut, shortcutOf } from './register-shortcuts.ts'

/** Listens on the whole window. While a dialog or a menu is open, no key reaches the cart behind it. */
export function useRegisterShortcuts(actions: Readonly<Record<Shortcut, () => void>>): void {
  const latest = useRef(actions)
  latest.current = actions
  // a layout effect, like the scanner's: a page that has just appeared must not miss the first key
  useLayoutEffect(() => {
    function onKey(event: KeyboardEvent) {
      // it has closed a dialog or a list, which may be gone by now
      if (event.key === 'Escape' && event.defaultPrevented) return
      const shortcut = shortcutOf(event, classifyWedgeTarget(event.target, BARCODE_FIELD_ID))
      if (!shortcut || document.querySelector('[role=dialog], [role=alertdialog], [role=menu]')) return
      event.preventDefault()
      latest.current[shortcut]()
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [])
}
