/*
 * A text area styled like the input field, three rows high unless the caller passes `rows`.
 */
import type { ComponentProps } from 'react'
import { classes } from './classes.ts'
import { FIELD_LOOK } from './input.tsx'

export function TextArea({ className, ...others }: ComponentProps<'textarea'>) {
  return <textarea rows={3} className={classes(FIELD_LOOK, 'resize-none px-3 py-2', className)} {...others} />
}
