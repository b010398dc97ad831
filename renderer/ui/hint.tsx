import { Tooltip } from 'radix-ui'
import type { FocusEvent, ReactNode } from 'react'

interface HintProps {
  readonly text: ReactNode
  readonly side?: 'top' | 'bottom' | 'left' | 'right'
  /** The one element that the tooltip belongs to. */
  readonly children: ReactNode
}

/** Says more about an element under the pointer or in focus. */
export function Hint({ text, side = 'bottom', children }: HintProps) {
  return (
    <Tooltip.Root>
      <Tooltip.Trigger asChild onFocus={keepFromMouse}>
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

/** A dialog that closes gives the focus back; only who moves by keyboard wants to read the hint then. */
function keepFromMouse(event: FocusEvent<HTMLElement>) {
  if (!event.currentTarget.matches(':focus-visible')) event.preventDefault()
}
