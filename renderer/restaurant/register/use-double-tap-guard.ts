import { useEffect } from 'react'

/**
 * Drops the second half of a double tap when something else has taken the place of the tapped button: the option
 * chooser over a tile, a tile under "Complete sale", the next line's remove button. A button that stays counts both.
 */
export function useDoubleTapGuard(): void {
  useEffect(() => {
    let first: { button: Element; place: DOMRect } | null = null
    function guard(event: MouseEvent) {
      const button = event.target instanceof Element ? event.target.closest('button') : null
      if (event.detail <= 1) {
        first = button && { button, place: button.getBoundingClientRect() }
      } else if (first && first.button !== button && isWithin(event, first.place)) {
        event.preventDefault()
        event.stopPropagation()
      }
    }
    // on the window, because dialogs and their veils lie outside the page's element
    window.addEventListener('click', guard, true)
    return () => window.removeEventListener('click', guard, true)
  }, [])
}

const isWithin = ({ x, y }: MouseEvent, { left, right, top, bottom }: DOMRect): boolean =>
  x >= left && x <= right && y >= top && y <= bottom
