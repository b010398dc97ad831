/*
 * Copies the direction and the store's theme onto the html element, where the styles can see them,
 * and hands the direction to the Radix components through their provider.
 */
import { Direction, Tooltip } from 'radix-ui'
import { type ReactNode, useLayoutEffect } from 'react'
import { IgnoredScans } from '#renderer/sales/scanner/ignored-scans.tsx'
import { useDirection } from '#renderer/ui/language.ts'
import { useShellStore } from './shell-store.ts'

/** The root of all screens: sets the document's language, direction and theme. */
export function Screens({ children }: { readonly children: ReactNode }) {
  const direction = useDirection()
  const theme = useShellStore(state => state.theme)
  // A layout effect runs before the browser paints, so a change never shows a frame with the old
  // direction or theme.
  useLayoutEffect(() => {
    const page = document.documentElement
    page.dir = direction
    page.lang = direction === 'rtl' ? 'ar' : 'en'
    page.classList.toggle('dark', theme === 'dark')
  }, [direction, theme])
  return (
    <Direction.Provider dir={direction}>
      <IgnoredScans />
      <Tooltip.Provider delayDuration={400}>{children}</Tooltip.Provider>
    </Direction.Provider>
  )
}
