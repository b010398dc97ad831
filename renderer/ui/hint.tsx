import { Tooltip } from 'radix-ui'
import type { FocusEvent, ReactNode } from 'react'

interface HintProps {
  readonly text: ReactNode
  readonly side?: 'top' | 'bottom' | 'left' | 'right'
  /** The one element that the tooltip belongs to. */
  readonly children: ReactNode
}

/** A tooltip, shown on hover or keyboard focus. */
export function Hint({ text, side = 'bottom', children }: HintProps) {
  return (
    <Tooltip.Root>
      <Tooltip.Trigger asChild onFocus={ignoreMouseFocus}>
        {children}
      </Tooltip.Trigger>
      <Tooltip.Portal>
        <Tooltip.Content
          side={side}
          sideOffset={6}
          collisionPadding={8}
          className="z-50 max-w-80 rounded-small bg-ink px-2.5 py-1.5 text-tiny text-surface shadow-high wrap-anywhere"
        >
          {text}
        </Tooltip.Content>
      </Tooltip.Portal>
    </Tooltip.Root>
  )
}

/** A closing dialog returns the focus to its opener; show the tooltip then only to keyboard users. */
function ignoreMouseFocus(event: FocusEvent<HTMLElement>) {
  if (!event.currentTarget.matches(':focus-visible')) event.preventDefault()
}
