/*
 * Draws the square logo, 28 pixels a side by default. Only the exact theme 'dark' picks the dark
 * artwork; any other value gets the normal one.
 */
import { APP_NAME } from './developer-attribution.tsx'
import kolvenMark from './kolven-mark.svg'
import kolvenMarkDark from './kolven-mark-dark.svg'
import { useShellStore } from './shell-store.ts'

export function BrandMark({ size = 28 }: { readonly size?: number }) {
  const theme = useShellStore(state => state.theme)
  return (
    <img
      src={theme === 'dark' ? kolvenMarkDark : kolvenMark}
      alt={APP_NAME}
      width={size}
      height={size}
      draggable={false}
      className="shrink-0 select-none"
    />
  )
}
