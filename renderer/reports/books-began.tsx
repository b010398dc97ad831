import { formatDate } from '#renderer/ui/format-date.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { reports } from './report-labels.ts'

/** Says that figures add up the books and what was before them. */
export function BooksBegan({ at }: { readonly at: string }) {
  const t = useT()
  return <p className="text-small text-quiet">{fill(t(reports.booksBegan), { date: formatDate(at) })}</p>
}
