import type { ComponentProps, FocusEvent } from 'react'
import { classes } from '#renderer/ui/classes.ts'
import { Select } from '#renderer/ui/select.tsx'

/** A dropdown for the thumb, on a screen that listens to the scanner. */
export function TouchSelect<Value extends string>(props: ComponentProps<typeof Select<Value>>) {
  const className = classes(
    'min-h-11 items-center-safe! leading-5 whitespace-normal wrap-anywhere contain-paint *:min-h-11! [&::picker(select)]:min-w-56 [&::picker-icon]:shrink-0',
    props.className,
  )
  return <Select {...props} className={className} onFocus={leaveAfterTap} />
}

/** The closing list hands the focus back. There the next scan would be lost, and its digits pick an option. */
function leaveAfterTap({ target, currentTarget, relatedTarget }: FocusEvent<HTMLSelectElement>) {
  const isFromList = target === currentTarget && currentTarget.contains(relatedTarget)
  if (isFromList && !currentTarget.matches(':focus-visible')) currentTarget.blur()
}
