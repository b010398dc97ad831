/*
 * Puts a tooltip around a native button whose label also names it for screen readers. `disabled`
 * and `onClick` are taken out of the other props and go through `pressable`, whose result is
 * spread last and so wins.
 */
import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { Hint } from './hint.tsx'
import { pressable } from './press.ts'

interface IconButtonProps extends ComponentProps<'button'> {
  /** The accessible name; also the tooltip, unless `hint` is given. */
  readonly label: string
  /**
   * Changes only the tooltip; `aria-label` still gets `label`.
   */
  readonly hint?: string
}

export function IconButton({
  label,
  hint = label,
  className,
  disabled,
  onClick,
  ...others
}: IconButtonProps) {
  return (
    <Hint text={hint}>
      <button
        type="button"
        aria-label={label}
        className={classes(
          'relative inline-flex size-9 shrink-0 items-center justify-center rounded-small text-quiet transition-colors not-aria-disabled:hover:bg-sunken not-aria-disabled:hover:text-ink aria-disabled:cursor-default aria-disabled:opacity-50 [&_svg]:size-4.5 [&_svg]:shrink-0',
          className,
        )}
        {...others}
        {...pressable({ disabled, onClick })}
      />
    </Hint>
  )
}
