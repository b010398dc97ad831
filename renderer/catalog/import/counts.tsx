/*
 * Writes labelled counts on one line with dots between them, and marks a bad count only when it is
 * above zero.
 */
import { Fragment } from 'react'
import { classes } from '#renderer/ui/classes.ts'
import { type Label, useT } from '#renderer/ui/language.ts'

interface CountsProps {
  readonly of: readonly (readonly [label: Label, count: number, isBad?: true])[]
}

/** `Created: 3 · Failed: 1` */
export function Counts({ of }: CountsProps) {
  const t = useT()
  // The English label is the React key, so it must be unique within one list.
  return of.map(([label, count, isBad], index) => (
    <Fragment key={label.en}>
      {index > 0 && ' · '}
      <span className={classes('whitespace-nowrap', isBad && count > 0 && 'font-semibold text-bad')}>
        {t(label)}: {count}
      </span>
    </Fragment>
  ))
}
