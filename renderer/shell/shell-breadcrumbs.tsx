/*
 * Draws the way to a route as an ordered list of plain text, in the order that
 * `resolveBreadcrumbs` returns. An id missing from the route table makes that call, and so the
 * rendering, throw.
 */
import { ChevronRight } from 'lucide-react'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { shellUi } from './labels.ts'
import { type RouteId, resolveBreadcrumbs } from './routes.ts'

interface ShellBreadcrumbsProps {
  readonly routeId: RouteId
}

export function ShellBreadcrumbs({ routeId }: ShellBreadcrumbsProps) {
  const t = useT()
  const crumbs = resolveBreadcrumbs(routeId)
  return (
    <nav aria-label={t(shellUi.breadcrumbs)} className="min-w-0">
      <ol className="flex items-center gap-1.5 text-small whitespace-nowrap text-quiet">
        {crumbs.map(({ id, label }, index) => {
          // The last crumb is the current page: it is announced as such and keeps its width, while
          // the earlier ones may shrink and be cut off when room is short.
          const isLast = index === crumbs.length - 1
          return (
            <li
              key={id}
              aria-current={isLast ? 'page' : undefined}
              className={classes(
                'flex items-center gap-1.5',
                isLast ? 'shrink-0 font-medium text-ink' : 'min-w-0',
              )}
            >
              {index > 0 && <ChevronRight className="size-3.5 shrink-0 rtl:-scale-x-100" aria-hidden />}
              <span className="truncate">{t(label)}</span>
            </li>
          )
        })}
      </ol>
    </nav>
  )
}
