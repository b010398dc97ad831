import type { MouseEventHandler } from 'react'

interface Pressable {
  readonly disabled?: boolean
  readonly onClick?: MouseEventHandler<HTMLButtonElement>
}

/**
 * A button that can't be used for now keeps the focus, so that who works by keyboard isn't thrown back to the
 * top of the page each time that something loads.
 */
export const pressable = ({ disabled, onClick }: Pressable) => ({
  'aria-disabled': disabled || undefined,
  onClick: disabled ? refuse : onClick,
})

/** Enter in a form's field presses its submit button too. */
const refuse: MouseEventHandler = event => event.preventDefault()
