/*
 * Draws the buttons of the app. `buttonClasses` joins the shared shape with one look and one size,
 * and `Button` puts the result on a real button element. Pressing and disabling go through
 * `pressable`, and the styles follow `aria-disabled`, not the `disabled` attribute.
 */
import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { pressable } from './press.ts'

const LOOKS = {
  primary: 'bg-accent text-on-accent not-aria-disabled:hover:bg-accent-strong',
  outline: 'border bg-raised text-ink not-aria-disabled:hover:bg-sunken',
  ghost: 'text-quiet not-aria-disabled:hover:bg-sunken not-aria-disabled:hover:text-ink',
  danger: 'bg-bad text-on-bad not-aria-disabled:hover:bg-bad-strong',
} as const

const SIZES = {
  small: 'h-8 gap-1.5 px-3 text-small',
  medium: 'h-9 gap-2 px-4',
  /** A touch target for the till. */
  large: 'h-11 gap-2 px-5 text-large',
} as const

interface ButtonLook {
  readonly look?: keyof typeof LOOKS
  readonly size?: keyof typeof SIZES
  readonly className?: string
}

type ButtonProps = ComponentProps<'button'> & ButtonLook

/** Also for other elements styled as buttons. */
export const buttonClasses = ({ look = 'outline', size = 'medium', className }: ButtonLook): string =>
  classes(
    'inline-flex shrink-0 select-none items-center justify-center rounded-small font-medium whitespace-nowrap transition-colors aria-disabled:cursor-default aria-disabled:opacity-50 [&_svg]:size-4 [&_svg]:shrink-0',
    LOOKS[look],
    SIZES[size],
    className,
  )

/**
 * The order of the spreads matters: `others` may replace `type`, for instance with `submit`, while
 * the props from `pressable` come last and win. `disabled` and `onClick` are taken out first, so
 * they don't reach the element by way of `others`.
 */
export const Button = ({ look, size, className, disabled, onClick, ...others }: ButtonProps) => (
  <button
    type="button"
    className={buttonClasses({ look, size, className })}
    {...others}
    {...pressable({ disabled, onClick })}
  />
)
