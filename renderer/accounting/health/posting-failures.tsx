/*
 * Lists the documents whose posting failed, each with its source and the stored error. It only
 * displays what it is given.
 */
import type { PostingFailureSummary } from '#contract/accounting-results.ts'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { accounting } from '../accounting-labels.ts'

/** Documents that are missing in the books, with the reason as it was stored. */
export function PostingFailures({ failures }: { readonly failures: readonly PostingFailureSummary[] }) {
  const t = useT()
  // With no failures the heading goes too, so no empty section is left under the checks.
  if (failures.length === 0) return null
  // The source type and id are held left to right, so that they keep their order on a
  // right-to-left page, while the error text is wrapped apart from them.
  return (
    <section>
      <h2 className="px-4 pt-5 pb-2 font-semibold">{t(accounting.failures)}</h2>
      <ul className="divide-y border-y">
        {failures.map(({ id, sourceType, sourceId, error }) => (
          <li key={id} className="px-4 py-2 text-small wrap-anywhere">
            <bdi dir="ltr" className="font-mono text-quiet">
              {sourceType} · {sourceId}
            </bdi>
            {' — '}
            <OwnDirection>{error}</OwnDirection>
          </li>
        ))}
      </ul>
    </section>
  )
}
