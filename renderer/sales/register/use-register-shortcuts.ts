import { useLayoutEffect, useRef } from 'react'
import { classifyWedgeTarget } from '../scanner/wedge-target.ts'
import { BARCODE_FIELD_ID } from './register-fields.ts'
import { type Shortcut, shortcutOf } from './register-shortcuts.ts'

/** By habit, Esc is pressed once more than it takes to close a window. */
const HABIT_MS = 1000
const WINDOWS = '[role=dialog], [role=alertdialog], [role=menu]'

/** Listens on the whole window. While a dialog or a menu is open, no key reaches the cart behind it. */
export function useRegisterShortcuts(actions: Readonly<Record<Shortcut, () => void>>): void {
  const latest = useRef(actions)
  latest.current = actions
  // a layout effect, like the scanner's: a page that has just appeared must not miss the first key
  useLayoutEffect(() => {
    let lastInWindowAt = Number.NEGATIVE_INFINITY
    function onKey(event: KeyboardEvent) {
      const isEscape = event.key === 'Escape'
      // an Escape that was taken has closed a dialog or a list, which may be gone by now
      if ((isEscape && event.defaultPrevented) || document.querySelector(WINDOWS)) {
        lastInWindowAt = event.timeStamp
        return
      }
      if (isEscape && event.timeStamp < lastInWindowAt + HABIT_MS) return
      lastInWindowAt = Number.NEGATIVE_INFINITY
      const shortcut = shortcutOf(event, classifyWedgeTarget(event.target, BARCODE_FIELD_ID))
      if (!shortcut) return
      event.preventDefault()
      latest.current[shortcut]()
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [])
}
