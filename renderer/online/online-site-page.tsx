/*
 * Puts together the page of the ordering site, which also serves as the page of the voice system,
 * depending on `mode`. State and actions come from `useOrderingSite`; only whether the account
 * form is open is kept here. That form takes the place of the site's contents, while the login box
 * and the waiting orders stand above either of them. A single line under the header shows the
 * outcome of an action, or the description when there is none.
 */
import { KeyRound } from 'lucide-react'
import { useState } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { OutcomeBox } from '#renderer/ui/outcome-box.tsx'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { AccountForm } from './account-form.tsx'
import { AdminLoginBox } from './admin-login-box.tsx'
import { SiteContents } from './site-contents.tsx'
import { site as labels } from './site-labels.ts'
import type { SiteMode } from './site-view.ts'
import { useOrderingSite } from './use-ordering-site.ts'
import { WaitingOrders } from './waiting-orders.tsx'

interface OnlineSitePageProps {
  readonly actor: AuthenticatedUser
  readonly mode: SiteMode
  readonly track: BusinessTrack | null
}

/**
 * Keyed by `SiteMode`, so a further mode needs its own title and description here.
 */
const MODES = {
  site: { title: labels.orderingSite, description: labels.siteDescription },
  voice: { title: labels.voiceSystem, description: labels.voiceDescription },
}

/** The site on which the shop's customers order, or the way to their calls. */
export function OnlineSitePage({ actor, mode, track }: OnlineSitePageProps) {
  const t = useT()
  const { may } = usePermissions(actor)
  const actions = useOrderingSite()
  // Has an effect only once an account is loaded: without one the site's contents are shown,
  // whatever this says. The header button toggles it; cancelling closes the form, and so does the
  // callback given to `saveAccount`.
  const [isAccountOpen, setAccountOpen] = useState(false)
  const { stored, task, login, outcome } = actions
  // One task of any kind disables the account button and the form, and is passed to the refresh
  // button as busy, together with a load of the stored status.
  const isBusy = task !== undefined
  // Before the first load both are undefined, so neither the account button nor the waiting orders
  // appear, while `Loaded` handles the wait below.
  const { account, waitingFor } = stored.value ?? {}
  const { title, description } = MODES[mode]
  return (
    <section aria-label={t(labels.orderingSite)} className="h-full">
      <Page>
        <PageHeader overline={t(labels.overline)} title={t(title)}>
          {account && mode === 'site' && may('settings.manage') && (
            <Button
              disabled={isBusy}
              aria-pressed={isAccountOpen}
              onClick={() => setAccountOpen(!isAccountOpen)}
            >
              <KeyRound aria-hidden />
              {t(labels.account)}
            </Button>
          )}
          <RefreshButton request={{ isBusy: isBusy || stored.isBusy, reload: actions.refresh }} />
        </PageHeader>
        {/* as high with an outcome as without, so that the buttons below stay in place */}
        <div
          className={classes(
            '-my-2 flex min-h-11 items-center *:grow',
            outcome && 'sticky top-2 z-20', // to be seen from the last of them
          )}
        >
          {outcome ? <OutcomeBox {...outcome} /> : <p className="text-quiet">{t(description)}</p>}
        </div>
        {login && <AdminLoginBox login={login} onSaved={actions.forgetLogin} />}
        {waitingFor && <WaitingOrders of={waitingFor} />}
        <Loaded request={stored} label={t(labels.loading)}>
          {status =>
            account && isAccountOpen ? (
              <AccountForm
                account={account}
                isBusy={isBusy}
                onSave={changed => actions.saveAccount(changed, () => setAccountOpen(false))}
                onCancel={() => setAccountOpen(false)}
              />
            ) : (
              <SiteContents status={status} mode={mode} track={track} actions={actions} may={may} />
            )
          }
        </Loaded>
      </Page>
    </section>
  )
}
