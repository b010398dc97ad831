/*
 * Chooses between the setup view and the full portal by whether the loaded status has a device,
 * and keeps the state that both need. Unlinking and a renewal change what the status says, so each
 * ends in a refresh. A refresh replaces the whole page with a busy line and unmounts the tabs,
 * whereas a recount leaves them mounted. The open tab and the renewal message therefore live here
 * and are handed down.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Page } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { Obstacles } from './obstacles.tsx'
import { PortalHeader, StatCards } from './portal-header.tsx'
import { portal } from './portal-labels.ts'
import { canLinkAnew, hasDevice } from './portal-status.ts'
import { PortalTabs, type TabId } from './portal-tabs.tsx'
import { SetupView } from './setup/setup-view.tsx'
import { usePortalStatus } from './use-portal-status.ts'

/** A refresh shows only a spinner and so starts the views anew: what must outlive it is kept here. */
export function ZatcaPortal() {
  const { status, error, isRefreshing, refresh, recount } = usePortalStatus()
  const unlinking = useAction()
  const [tab, setTab] = useState<TabId>('overview')
  const [renewalMessage, setRenewalMessage] = useState<string>()

  // The renewal message goes first, as it spoke of the link that is being removed.
  async function unlink() {
    setRenewalMessage(undefined)
    await unlinking.run(() => ipcClient.zatca.unlink())
    // also after a failure, which may have come halfway
    await refresh()
  }
  // Changing tabs also drops the renewal message, so it is shown only until the user moves on.
  function openTab(id: TabId) {
    setRenewalMessage(undefined)
    setTab(id)
  }
  // The message is set before the refresh, because the tabs that raised it are unmounted while the
  // status loads and read it from here when they return.
  async function showRenewal(message: string) {
    setRenewalMessage(message)
    await refresh()
  }

  // This return has to stay below all the hooks, since React needs the same hooks in the same
  // order on every render.
  if (isRefreshing) return <BusyLine className="late">{portal.loading}</BusyLine>
  // Built once for both branches below, so a failed status or a failed unlinking is reported with
  // or without a device.
  const alerts = (
    <>
      {error && <Alert title={portal.statusFailed}>{error}</Alert>}
      {unlinking.error && <Alert>{unlinking.error.message}</Alert>}
      {status && <Obstacles status={status} />}
      {canLinkAnew(status) && tab !== 'onboarding' && (
        <Button look="primary" className="self-start" onClick={() => openTab('onboarding')}>
          {portal.linkAgain}
        </Button>
      )}
    </>
  )
  return (
    <section
      lang="ar"
      dir="rtl"
      aria-label={hasDevice(status) ? 'ZATCA Portal' : 'ZATCA Portal Setup'}
      className="h-full"
    >
      <Page>
        {hasDevice(status) ? (
          <>
            <PortalHeader
              status={status}
              isUnlinking={unlinking.isBusy}
              onUnlink={unlink}
              onRefresh={refresh}
              onRecount={recount}
            />
            {alerts}
            <StatCards status={status} />
            <PortalTabs
              open={tab}
              onOpen={openTab}
              status={status}
              onRefresh={refresh}
              onRecount={recount}
              renewalMessage={renewalMessage}
              onRenewed={showRenewal}
            />
          </>
        ) : (
          <SetupView isStatusKnown={error === undefined} onRefresh={refresh}>
            {alerts}
          </SetupView>
        )}
      </Page>
    </section>
  )
}
