import type { MouseEventHandler } from 'react'

interface Pressable {
  readonly disabled?: boolean
  readonly onClick?: MouseEventHandler<HTMLButtonElement>
}

/**
 * Uses `aria-disabled` instead of `disabled`, so that a button keeps the focus while something loads and
 * keyboard users aren't sent back to the top of the page.
 */
export const pressable = ({ disabled, onClick }: Pressable) => ({
  'aria-disabled': disabled || undefined,
  onClick: disabled ? refuse : onClick,
})

/** Also blocks submitting by Enter in a field, which fires a click on the submit button. */
const refuse: MouseEventHandler = event => event.preventDefault()
