import { type ReactNode, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { RecoveryOffer } from '#contract/recovery.ts'
import { AuthPanel } from '#renderer/access/auth-panel.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { closedShop } from './closed-shop-labels.ts'
import { LastInvoiceField } from './last-invoice-field.tsx'
import { recovery } from './recovery-labels.ts'
import { ReopenButton } from './reopen-button.tsx'

interface RecoveryPageProps {
  /** The shop was open, and can open again as it is. */
  readonly mayReopen: boolean
}

/** Stands in the window in place of the shop whose database is damaged. */
export function RecoveryPage({ mayReopen }: RecoveryPageProps) {
  const t = useT()
  const offer = useRequest(() => ipcClient.recovery.offer(), [])
  const reopen = mayReopen && <ReopenButton>{t(closedShop.openAsItIs)}</ReopenButton>
  return (
    <AuthPanel
      eyebrow={t(mayReopen ? closedShop.closed : recovery.damaged)}
      title={t(recovery.title)}
      description={t(recovery.description)}
    >
      {offer.error && <Alert>{offer.error}</Alert>}
      <Loaded request={offer} label={t(recovery.looking)}>
        {found => <Offer offer={found} onLookAgain={offer.reload} reopen={reopen} />}
      </Loaded>
      {!offer.value && reopen}
    </AuthPanel>
  )
}

interface OfferProps {
  readonly offer: RecoveryOffer
  readonly onLookAgain: () => unknown
  readonly reopen: ReactNode
}

function Offer({ offer, onLookAgain, reopen }: OfferProps) {
  const t = useT()
  const { isBusy, error, run } = useAction()
  const [isRestarting, setRestarting] = useState(false)
  const [lastInvoice, setLastInvoice] = useState<string | null>('')
  const restartAfter = (request: () => Promise<unknown>) =>
    run(async () => {
      await request()
      setRestarting(true)
    })

  if (isBusy || isRestarting)
    return <BusyLine className="py-8">{t(isRestarting ? recovery.restarting : recovery.goingBack)}</BusyLine>
  const isAboutNumber = error?.field === 'lastInvoiceNumber'
  return (
    <>
      {error && !isAboutNumber && <Alert>{error.message}</Alert>}
      {offer.backupAt ? (
        <form
          noValidate
          className="flex flex-col gap-4"
          onSubmit={event => {
            event.preventDefault()
            void restartAfter(() => ipcClient.recovery.goBack({ lastInvoiceNumber: lastInvoice }))
          }}
        >
          <dl className="flex flex-col gap-3">
            <Fact label={t(recovery.newestBackup)}>
              <bdi className="text-large font-semibold tabular-nums">{formatDateTime(offer.backupAt)}</bdi>
              <span className="mt-1 block">{t(recovery.whatIsMissing)}</span>
            </Fact>
            <Fact label={t(recovery.keptAs)}>
              <bdi dir="ltr">{offer.keptAs}</bdi>
            </Fact>
          </dl>
          {offer.lastInvoice !== null && (
            <LastInvoiceField
              value={lastInvoice}
              onValueChange={setLastInvoice}
              hint={fill(t(recovery.lastInvoiceHint), { name: offer.lastInvoice })}
              error={isAboutNumber ? error.message : undefined}
            />
          )}
          <Button type="submit" look="primary" size="large">
            {t(recovery.goBack)}
          </Button>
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
        </>
      )}
      {reopen}
      {offer.mayReturn && (
        <Button size="large" onClick={() => restartAfter(() => ipcClient.recovery.returnToOther())}>
          {t(recovery.openOther)}
        </Button>
      )}
    </>
  )
}
