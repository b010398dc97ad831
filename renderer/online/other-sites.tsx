/*
 * Renders a card with one row per site, showing its name and address and, when a handler is given,
 * a button that hands the whole site back to the caller. It keeps no state of its own: the list,
 * the running task and the handler come in as props.
 */
import { Link2 } from 'lucide-react'
import type { OnlineSite } from '#contract/online.ts'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { site as labels } from './site-labels.ts'
import { TaskButton } from './task-button.tsx'
import type { OrderingSite } from './use-ordering-site.ts'

interface OtherSitesProps {
  readonly sites: readonly OnlineSite[]
  /**
   * Goes to each row's button next to that row's own task name, which is "bind " plus the slug. A
   * site with the slug cafe-one has the task "bind cafe-one", so rows can be told apart while one
   * of them runs.
   */
  readonly running: OrderingSite['task']
  /** Absent for users who may not bind one. */
  readonly onBind?: (site: OnlineSite) => void
}

/** Sites made from this device for other accounts. */
export function OtherSites({ sites, running, onBind }: OtherSitesProps) {
  const t = useT()
  return (
    <Card>
      <h2 className="border-b px-5 py-3 font-semibold">{t(labels.otherSites)}</h2>
      <ul className="divide-y">
        {sites.map(site => (
          <li key={site.slug} className="flex flex-wrap items-center gap-3 px-5 py-3">
            <div className="min-w-60 grow wrap-anywhere">
              <p className="font-medium">
                <bdi>{site.name}</bdi>
              </p>
              <p className="text-small text-quiet">
                <bdi dir="ltr">{site.siteUrl}</bdi>
              </p>
            </div>
            {onBind && (
              <TaskButton
                running={running}
                task={`bind ${site.slug}`}
                label={labels.bind}
                Icon={Link2}
                size="small"
                onClick={() => onBind(site)}
              />
            )}
          </li>
        ))}
      </ul>
    </Card>
  )
}
