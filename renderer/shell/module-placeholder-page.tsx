/*
 * Fills a page's place with its name, description and phase, all taken from the route table, so a
 * new row there needs no text here. For 'accounting' the badge reads "Phase 24" in a left-to-right
 * layout.
 */
import { Construction } from 'lucide-react'
import { useId } from 'react'
import { Badge } from '#renderer/ui/badge.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { shellUi } from './labels.ts'
import { getShellRoute, type RouteId, routePhaseLabel } from './routes.ts'

/** Placeholder for a page that isn't built yet. */
export function ModulePlaceholderPage({ routeId }: { readonly routeId: RouteId }) {
  const t = useT()
  const direction = useDirection()
  // Ties the section to its heading. The heading is the "not implemented" line, so that line, not
  // the page's name, labels the section for screen readers.
  const headingId = useId()
  // Throws for an id that isn't in the route table.
  const { label, description } = getShellRoute(routeId)
  return (
    <section
      aria-labelledby={headingId}
      className="flex h-full flex-col items-center justify-center gap-2 overflow-y-auto p-8 text-center"
    >
      <Badge className="border">
        <Construction aria-hidden />
        {routePhaseLabel(routeId, direction)}
      </Badge>
      <p className="mt-3 text-title font-semibold">{t(label)}</p>
      <h1 id={headingId} className="text-large text-quiet">
        {t(shellUi.moduleNotImplemented)}
      </h1>
      <p className="mt-3">{t(description)}</p>
      <p className="max-w-lg text-small text-quiet">{t(shellUi.modulePlaceholderDescription)}</p>
    </section>
  )
}
