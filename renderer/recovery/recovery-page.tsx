/*
 * Asks for the recovery offer and leads the user from a damaged or missing database back to a shop
 * that opens. RecoveryPage owns the request and picks the heading; once there is an answer, Offer
 * draws the choices that fit it and sends the chosen one through useWayBack. Reopening goes its
 * own way through ReopenButton. Looking again calls the request's reload, so a backup copied into
 * the folder meanwhile can be found without leaving the page.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { RecoveryOffer } from '#contract/recovery.ts'
import { AuthPanel } from '#renderer/access/auth-panel.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { BackupFromElsewhere } from './backup-from-elsewhere.tsx'
import { closedShop } from './closed-shop-labels.ts'
import { recovery } from './recovery-labels.ts'
import { ReopenButton } from './reopen-button.tsx'
import { useWayBack } from './use-way-back.tsx'

interface RecoveryPageProps {
  /** The shop was open, and can open again as it is. */
  readonly mayReopen: boolean
}

/** Stands in the window in place of the shop whose database is damaged or gone. */
export function RecoveryPage({ mayReopen }: RecoveryPageProps) {
  const t = useT()
  const offer = useRequest(() => ipcClient.recovery.offer(), [])
  // Worked out on each render, so the heading changes from searching to gone or damaged as soon as
  // the offer arrives.
  const [title, description] = headingOf(offer.value)
  return (
    <AuthPanel
      eyebrow={t(mayReopen ? closedShop.closed : recovery.damaged)}
      title={t(title)}
      description={t(description)}
    >
      {offer.error && <Alert>{offer.error}</Alert>}
      <Loaded request={offer} label={t(recovery.looking)}>
        {found => <Offer offer={found} onLookAgain={offer.reload} mayReopen={mayReopen} />}
      </Loaded>
      {!offer.value && mayReopen && <ReopenButton>{t(closedShop.openAsItIs)}</ReopenButton>}
    </AuthPanel>
  )
}

/**
 * Without an offer, whether the search still runs or has failed, the heading speaks of searching.
 * The tuples made by "as const" let the caller take out exactly a title and a description.
 */
function headingOf(offer: RecoveryOffer | undefined) {
  if (!offer) return [recovery.searching, recovery.searchingDescription] as const
  return offer.isGone
    ? ([recovery.gone, recovery.goneDescription] as const)
    : ([recovery.title, recovery.description] as const)
}

interface OfferProps extends RecoveryPageProps {
  readonly offer: RecoveryOffer
  readonly onLookAgain: () => unknown
}

/**
 * The cases rest on backupAt and isGone. With a backup there is the form; without one there is the
 * folder and another search. An empty shop is offered only when the file is gone and no backup was
 * found, so a file that is merely damaged never leads to that button.
 */
function Offer({ offer, onLookAgain, mayReopen }: OfferProps) {
  const t = useT()
  // The typed number lives in this hook and not in the form. When a request fails and the busy
  // line gives way to the form again, the number is still there.
  const { isBusy, isRestarting, error, ...wayBack } = useWayBack()
  const busyText = offer.isGone ? recovery.preparing : recovery.goingBack
  // Has to stay below the hooks, as React needs the same hooks in the same order on each render.
  if (isBusy) return <BusyLine className="py-8">{t(isRestarting ? recovery.restarting : busyText)}</BusyLine>
  // Is false when the offer's lastInvoice is null, and then draws nothing. Without a backup it is
  // drawn only if the file is gone, because beginning anew also sends the number.
  const numberField = wayBack.numberField(offer.lastInvoice)
  return (
    <div className="flex flex-col gap-4">
      {error && <Alert>{error}</Alert>}
      {offer.backupAt ? (
        <form
          noValidate
          className="flex flex-col gap-4"
          onSubmit={event => {
            // Otherwise the browser would submit the form itself and load the page anew, losing
            // the typed number.
            event.preventDefault()
            void wayBack.goBack()
          }}
        >
          <dl className="flex flex-col gap-3">
            <Fact label={t(recovery.newestBackup)}>
              <bdi className="text-large font-semibold tabular-nums">{formatDateTime(offer.backupAt)}</bdi>
              <span className="mt-1 block">{t(recovery.whatIsMissing)}</span>
            </Fact>
            <BackupFromElsewhere {...offer} />
          </dl>
          {numberField}
          <Button type="submit" look="primary" size="large">
            {t(recovery.goBack)}
          </Button>
          {!offer.isGone && (
            <p className="text-small text-quiet wrap-anywhere">
              {t(recovery.keptAs)} <bdi dir="ltr">{offer.keptAs}</bdi>
            </p>
          )}
        </form>
      ) : (
        <>
          <Alert title={t(recovery.noBackup)}>{t(recovery.noBackupHelp)}</Alert>
          <bdi dir="ltr" className="wrap-anywhere">
            {offer.backupsFolder}
          </bdi>
          <Button size="large" onClick={onLookAgain}>
            {t(recovery.lookAgain)}
          </Button>
          {offer.isGone && numberField}
        </>
      )}
      {(offer.isGone || mayReopen) && (
        <ReopenButton>{t(offer.isGone ? recovery.fileIsBack : closedShop.openAsItIs)}</ReopenButton>
      )}
      {offer.mayReturn && (
        <Button size="large" onClick={wayBack.returnToOther}>
          {t(recovery.openOther)}
        </Button>
      )}
      {offer.isGone && !offer.backupAt && (
        <div className="flex flex-col gap-1">
          <Button size="large" onClick={wayBack.beginAnew}>
            {t(recovery.beginAnew)}
          </Button>
          <p className="text-center text-small text-quiet">{t(recovery.beginAnewHint)}</p>
        </div>
      )}
    </div>
  )
}
