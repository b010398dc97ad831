import type { JournalEntrySummary } from '#contract/accounting-results.ts'
import { useT } from '#renderer/ui/language.ts'
import { entryText } from '../names.ts'

interface EntryTitleProps {
  readonly entry: JournalEntrySummary
}

/** The number can stand before a description of either direction. */
export function EntryTitle({ entry }: EntryTitleProps) {
  const t = useT()
  return (
    <>
      <bdi dir="ltr">#{entry.number}</bdi> <bdi>{entryText(entry, t)}</bdi>
    </>
  )
}
