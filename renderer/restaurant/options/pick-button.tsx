import type { ComponentProps } from 'react'
import { pressable } from '#renderer/ui/press.ts'

interface PickButtonProps extends Omit<ComponentProps<'button'>, 'className'> {
  readonly isPicked: boolean
}

/** A group or an item to work on. Unlike a `Button` it wraps, because its name may be long. */
export const PickButton = ({ isPicked, disabled, onClick, ...others }: PickButtonProps) => (
  <button
    type="button"
    aria-pressed={isPicked}
    className="flex min-h-11 items-center justify-between gap-3 rounded-small border px-4 py-2 text-start font-medium wrap-anywhere transition-colors hover:bg-sunken aria-pressed:border-accent aria-pressed:bg-accent-soft aria-pressed:text-accent-text"
    {...others}
    {...pressable({ disabled, onClick })}
  />
)
