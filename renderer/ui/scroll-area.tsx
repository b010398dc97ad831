/*
 * A scrolling `div` that enters the tab order only when the keyboard needs it. Two observers run
 * the same check, on a change of its size or of its descendants, and the resulting state adds or
 * removes the tab stop. The caller's `ref` is attached and cleaned up along with them.
 */
import { type ComponentProps, useCallback, useState } from 'react'
import { classes } from './classes.ts'
import { common } from './common-labels.ts'
import { useT } from './language.ts'

/**
 * Disabled controls don't match, so an area with nothing but disabled buttons can become a tab
 * stop itself.
 */
const TAB_STOP =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, summary, [tabindex="0"]'

interface ScrollAreaProps extends Omit<ComponentProps<'div'>, 'ref'> {
  /** What scrolls, for screen readers. */
  readonly label?: string
  readonly ref?: (area: HTMLDivElement) => () => void
}

/** A scroll container. It is a tab stop, for the arrow keys, while it scrolls and nothing in it takes the focus. */
export function ScrollArea({ label, ref, className, ...others }: ScrollAreaProps) {
  const t = useT()
  const [isTabStop, setTabStop] = useState(false)
  // Memoized, because React detaches and reattaches a ref callback that changes, which would
  // rebuild both observers on each render. A caller's `ref` should be stable for the same reason.
  const watch = useCallback(
    (area: HTMLDivElement) => {
      const scrolls = () => area.scrollHeight > area.clientHeight || area.scrollWidth > area.clientWidth
      // `querySelector` looks only at descendants, so the area's own `tabIndex` doesn't count
      // against it.
      const check = () => setTabStop(!area.querySelector(TAB_STOP) && scrolls())
      const sizes = new ResizeObserver(check)
      sizes.observe(area)
      // Content can outgrow an area whose own size stays the same, which the `ResizeObserver`
      // doesn't report.
      const content = new MutationObserver(check)
      content.observe(area, { childList: true, subtree: true })
      const end = ref?.(area)
      return () => {
        sizes.disconnect()
        content.disconnect()
        end?.()
      }
    },
    [ref],
  )
  return (
    <div
      ref={watch}
      {...(isTabStop && { tabIndex: 0, role: 'region', 'aria-label': label ?? t(common.scrollable) })}
      className={classes('focus-visible:outline-offset-0', className)}
      {...others}
    />
  )
}
