/*
 * Shows one ordering site to the person who runs the shop: its address to copy or open, the
 * buttons for its windows, and the tasks that maintain it. The panel keeps no state and does no
 * work itself; clicks go to `actions`, and the outcome comes back through new props. The single
 * `actions.task` value is handed to the task buttons here and to OtherSites, so one running task
 * is seen by them all. The track and the two permissions decide which badges, windows and buttons
 * are rendered at all.
 */
import { ExternalLink, KeyRound, LayoutGrid, Mic, RefreshCw, Settings2, Unplug } from 'lucide-react'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { OnlineSite } from '#contract/online.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { CopyButton } from '#renderer/ui/copy-button.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { OtherSites } from './other-sites.tsx'
import { site as labels, textsFor } from './site-labels.ts'
import { TaskButton } from './task-button.tsx'
import type { OrderingSite } from './use-ordering-site.ts'

interface SitePanelProps {
  readonly site: OnlineSite
  /**
   * May include `site` itself, which is taken out before the rest are listed.
   */
  readonly sites: readonly OnlineSite[]
  readonly track: BusinessTrack | null
  readonly actions: OrderingSite
  /**
   * Also decides whether another site can be bound: without it OtherSites is still shown, but gets
   * no `onBind`.
   */
  readonly mayManage: boolean
  /**
   * Affects only the button of the voice window; the voice badge is shown either way.
   */
  readonly mayTakeCalls: boolean
}

export function SitePanel({ site, sites, track, actions, mayManage, mayTakeCalls }: SitePanelProps) {
  const t = useT()
  // A track of null counts as one with tables, since only 'retail' hides the badge and the tables
  // window.
  const hasTables = track !== 'retail'
  const running = actions.task
  // Told apart by slug, so an entry equal to `site` in every other field but with another slug is
  // still listed.
  const others = sites.filter(({ slug }) => slug !== site.slug)
  // Each `kind` serves twice: as the argument of `actions.open` and as the task name that the
  // button compares with the running one. `as const` keeps the literal types that both of them
  // need.
  const windows = [
    { kind: 'tables', label: labels.tables, Icon: LayoutGrid, isShown: hasTables },
    { kind: 'admin', label: labels.admin, Icon: Settings2, isShown: mayManage },
    { kind: 'voice', label: labels.voiceSystem, Icon: Mic, isShown: mayTakeCalls },
  ] as const
  // The objects are spread into TaskButton, so their keys must be its prop names. Each `task` must
  // equal the name that the action passes to `start` in useOrderingSite, or the spinner would not
  // appear on the button that was pressed.
  const care = [
    { task: 'publish', label: labels.publish, Icon: RefreshCw, onClick: actions.publish },
    { task: 'password', label: labels.newPassword, Icon: KeyRound, onClick: actions.newPassword },
    { task: 'reconnect', label: labels.reconnect, Icon: Unplug, onClick: actions.reconnect },
  ] as const
  return (
    <div className="flex flex-col gap-5">
      <Card className="flex flex-col gap-4 p-5">
        <div className="flex flex-wrap items-center gap-2">
          <h2 className="me-1 text-large font-semibold wrap-anywhere">
            <bdi>{site.name}</bdi>
          </h2>
          {hasTables && <Badge tone="accent">{t(labels.tablesBadge)}</Badge>}
          <Badge tone="accent">{t(labels.voiceBadge)}</Badge>
        </div>
        <div className="flex flex-wrap items-center gap-2 rounded-medium bg-sunken py-3 ps-4 pe-3">
          <p className="min-w-60 grow text-large font-medium wrap-anywhere">
            <bdi dir="ltr" className="select-all">
              {site.siteUrl}
            </bdi>
          </p>
          <CopyButton value={site.siteUrl} label={labels.copy} copied={labels.copied} />
          <TaskButton
            running={running}
            task="site"
            label={labels.open}
            Icon={ExternalLink}
            size="small"
            onClick={() => actions.open('site')}
          />
        </div>
        <p className="text-quiet">{t(textsFor(track).shareHint)}</p>
      </Card>
      {others.length > 0 && (
        <OtherSites sites={others} running={running} onBind={mayManage ? actions.bind : undefined} />
      )}
      <Card className="flex flex-col gap-4 p-5">
        <div className="flex flex-wrap gap-2">
          {windows
            .filter(({ isShown }) => isShown)
            .map(({ kind, label, Icon }) => (
              <TaskButton
                key={kind}
                running={running}
                task={kind}
                label={label}
                Icon={Icon}
                onClick={() => actions.open(kind)}
              />
            ))}
        </div>
        <div className="border-t pt-4 text-quiet">
          <p>
            {t(labels.adminAccount)}
            <bdi dir="ltr" className="font-medium text-ink">
              {site.adminUsername}
            </bdi>
          </p>
          <p role="status">{running === 'publish' ? t(labels.publishing) : <MenuState {...site} />}</p>
        </div>
        {mayManage && (
          <div className="flex flex-wrap gap-2">
            {care.map(button => (
              <TaskButton key={button.task} running={running} {...button} />
            ))}
          </div>
        )}
      </Card>
    </div>
  )
}

/**
 * The whole site is spread into the props, so these two names are fields of OnlineSite. A count of
 * null is left out, while a count of 0 is still written, as "— 0 items".
 */
function MenuState({ menuSyncedAt, menuProducts }: OnlineSite) {
  const t = useT()
  const unit = useDirection() === 'rtl' ? 'صنف' : 'items'
  // Without a time of publishing the count is ignored, even if there is one.
  if (!menuSyncedAt) return t(labels.menuNotPublished)
  return (
    <>
      {t(labels.menuPublished)}
      <bdi className="tabular-nums">{formatDateTime(menuSyncedAt)}</bdi>
      {menuProducts !== null && ` — ${menuProducts} ${unit}`}
    </>
  )
}
