/*
 * Shows the user name and password of a site's administrator, each with a button to copy it, until
 * the user confirms having saved them. The box keeps no state: it is there as long as its parent
 * passes a login. Its ref callback is a module-level function, so React calls it when the box
 * appears and not again on each render.
 */
import type { SiteAdminLogin } from '#contract/online.ts'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button } from '#renderer/ui/button.tsx'
import { CopyButton } from '#renderer/ui/copy-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { site } from './site-labels.ts'

interface AdminLoginBoxProps {
  readonly login: SiteAdminLogin
  /**
   * The page passes `forgetLogin` here, so the press that calls this is also what drops the login.
   */
  readonly onSaved: () => void
}

/** The only place that ever shows the password. */
export function AdminLoginBox({ login, onSaved }: AdminLoginBoxProps) {
  const t = useT()
  return (
    <section
      ref={bringIntoView}
      className="flex flex-col gap-4 rounded-medium border border-warn bg-warn-soft p-5"
    >
      <h2 className="font-semibold text-warn">{t(site.loginTitle)}</h2>
      <dl className="grid grid-cols-[auto_1fr] items-center gap-x-5 gap-y-2">
        {(['username', 'password'] as const).map(name => (
          <div key={name} className="contents">
            <dt className="text-quiet">{t(site[name])}</dt>
            <dd className="flex flex-wrap items-center gap-3">
              <span dir="ltr" className="font-mono text-large font-semibold wrap-anywhere select-all">
                {login[name]}
              </span>
              <CopyButton value={login[name]} label={site.copy} copied={site.copied} />
            </dd>
          </div>
        ))}
      </dl>
      <Button look="primary" className="self-start" onClick={onSaved}>
        {t(site.loginSaved)}
      </Button>
    </section>
  )
}
