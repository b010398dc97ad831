/*
 * Chooses what the page shows for the ordering site or the voice system. The status, the mode and
 * the right to manage go into viewOf, and the switch draws the view that it names. The actions and
 * the one running task are shared by the views, so a task started from one button also marks the
 * other forms and buttons as busy.
 */
import { Headset, Unplug } from 'lucide-react'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { OnlineSiteStatus } from '#contract/online.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { AccountForm } from './account-form.tsx'
import { CreateSiteForm } from './create-site-form.tsx'
import { OtherSites } from './other-sites.tsx'
import { SITE_ERRORS } from './site-errors.ts'
import { site as labels } from './site-labels.ts'
import { SitePanel } from './site-panel.tsx'
import { baseDomainOf, type SiteMode, viewOf } from './site-view.ts'
import { TaskButton } from './task-button.tsx'
import type { OrderingSite } from './use-ordering-site.ts'

interface SiteContentsProps {
  readonly status: OnlineSiteStatus
  readonly mode: SiteMode
  readonly track: BusinessTrack | null
  /**
   * Holds both the calls a view can start and the name of the task that runs, which is undefined
   * while nothing does.
   */
  readonly actions: OrderingSite
  readonly may: (permission: PermissionKey) => boolean
}

export function SiteContents({ status, mode, track, actions, may }: SiteContentsProps) {
  const t = useT()
  const { sites, platformUrl, account } = status
  const { task } = actions
  const mayManage = may('settings.manage')
  const view = viewOf(status, mode, mayManage)
  // The name tells the views apart for the compiler too, so view.site can be read only in the case
  // that carries it. There is no default: a new view needs its own case, or nothing is drawn for
  // it.
  switch (view.name) {
    case 'site-needed':
      return <Card className="max-w-3xl p-5">{t(labels.voiceNeedsSite)}</Card>
    // Drawn for users who can't go on by themselves; it holds a text and no action.
    case 'manager-needed':
      return <Card className="max-w-3xl p-5">{t(labels.askManager)}</Card>
    // Two things can be missing here, and both can show at once: the address of the platform,
    // which gets only a warning, and the account, which gets a form for those who may manage
    // settings.
    case 'setup':
      return (
        <div className="flex max-w-3xl flex-col gap-5">
          {!platformUrl && <Alert tone="warn">{t(SITE_ERRORS.PLATFORM_NOT_SET)}</Alert>}
          {!account && mayManage && (
            <AccountForm account={null} isBusy={task !== undefined} onSave={actions.saveAccount} />
          )}
        </div>
      )
    // isCreating is true only for the creation itself, while isBusy is true for any task, so the
    // form can tell its own progress from a reconnect or a bind that runs. Reconnecting is offered
    // beside creation because a site may exist that this device doesn't know of.
    case 'create':
      return (
        <div className="flex max-w-3xl flex-col gap-5">
          <CreateSiteForm
            track={track}
            baseDomain={baseDomainOf(platformUrl)}
            isCreating={task === 'create'}
            isBusy={task !== undefined}
            onCreate={actions.create}
          />
          {sites.length > 0 && <OtherSites sites={sites} running={task} onBind={actions.bind} />}
          {/* the answer to its creation may have been lost */}
          <Card className="flex flex-wrap items-center gap-3 p-5">
            <p className="grow text-quiet">{t(labels.hasSite)}</p>
            <TaskButton
              running={task}
              task="reconnect"
              label={labels.reconnect}
              Icon={Unplug}
              onClick={actions.reconnect}
            />
          </Card>
        </div>
      )
    // Opens the calls screen through the same open action, told apart by its argument.
    case 'calls':
      return (
        <Card className="flex max-w-3xl flex-col items-start gap-4 p-5">
          <h2 className="text-large font-semibold">{t(labels.voiceCalls)}</h2>
          <p className="text-quiet">{t(labels.voiceHint)}</p>
          <TaskButton
            running={task}
            task="voice"
            label={labels.openCalls}
            Icon={Headset}
            isPrimary
            size="large"
            onClick={() => actions.open('voice')}
          />
        </Card>
      )
    // Taking calls has its own permission, so a user may take them without being allowed to manage
    // the site.
    case 'site':
      return (
        <SitePanel
          site={view.site}
          sites={sites}
          track={track}
          actions={actions}
          mayManage={mayManage}
          mayTakeCalls={may('sales.complete')}
        />
      )
  }
}
