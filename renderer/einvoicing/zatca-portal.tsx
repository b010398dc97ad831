import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Page } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { Obstacles } from './obstacles.tsx'
import { PortalHeader, StatCards } from './portal-header.tsx'
import { portal } from './portal-labels.ts'
import { hasDevice } from './portal-status.ts'
import { PortalTabs, type TabId } from './portal-tabs.tsx'
import { SetupView } from './setup/setup-view.tsx'

/** Every load of the status starts the views anew, so what must outlive a load is kept here. */
export function ZatcaPortal() {
  const { value: status, error, isBusy, reload } = useRequest(() => ipcClient.zatca.status(), [])
  const unlinking = useAction()
  const [tab, setTab] = useState<TabId>('overview')
  const [renewalMessage, setRenewalMessage] = useState<string>()

  async function unlink() {
    setRenewalMessage(undefined)
    await unlinking.run(() => ipcClient.zatca.unlink())
    // also after a failure, which may have come halfway
    await reload()
  }
  function openTab(id: TabId) {
    setRenewalMessage(undefined)
    setTab(id)
  }
  async function showRenewal(message: string) {
    setRenewalMessage(message)
    await reload()
  }

  if (isBusy) return <BusyLine className="late">{portal.loading}</BusyLine>
  const alerts = (
    <>
      {error && <Alert title={portal.statusFailed}>{error}</Alert>}
      {unlinking.error && <Alert>{unlinking.error.message}</Alert>}
      {status && <Obstacles status={status} />}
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
              onRefresh={reload}
            />
            {alerts}
            <StatCards status={status} />
            <PortalTabs
              open={tab}
              onOpen={openTab}
              status={status}
              onRefresh={reload}
              renewalMessage={renewalMessage}
              onRenewed={showRenewal}
            />
          </>
        ) : (
          <SetupView isStatusKnown={error === undefined} onRefresh={reload}>
            {alerts}
          </SetupView>
        )}
      </Page>
    </section>
  )
}
