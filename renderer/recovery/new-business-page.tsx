import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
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
import { LastInvoiceField } from './last-invoice-field.tsx'
import { newBusiness } from './new-business-labels.ts'
import { recovery } from './recovery-labels.ts'

/** Stands in the window when a business is chosen for the first time, and backups of one like it lie among the documents. */
export function NewBusinessPage() {
  const t = useT()
  const offer = useRequest(() => ipcClient.recovery.offer(), [])
  const { isBusy, error, run } = useAction()
  const [isRestarting, setRestarting] = useState(false)
  const restartAfter = async (request: () => Promise<unknown>) => setRestarting(await run(request))
  const [lastInvoice, setLastInvoice] = useState<string | null>('')
  const isAboutNumber = error?.field === 'lastInvoiceNumber'
  const message = isAboutNumber ? undefined : (error?.message ?? offer.error)
  return (
    <AuthPanel
      eyebrow={t(newBusiness.isNew)}
      title={t(newBusiness.title)}
      description={t(newBusiness.description)}
    >
      {isBusy || isRestarting ? (
        <BusyLine className="py-8">{t(isRestarting ? recovery.restarting : recovery.preparing)}</BusyLine>
      ) : (
        <>
          {message && <Alert>{message}</Alert>}
          <div className="flex flex-col gap-1">
            <Button
              look="primary"
              size="large"
              // the business used before knows the last number
              onClick={() => restartAfter(() => ipcClient.recovery.beginAnew({ lastInvoiceNumber: null }))}
            >
              {t(recovery.beginAnew)}
            </Button>
            <p className="text-center text-small text-quiet">{t(recovery.beginAnewHint)}</p>
          </div>
          <Loaded request={offer} label={t(recovery.looking)}>
            {({ backupAt, backupFolder, lastInvoice: lastKnown }) =>
              backupAt ? (
                <div className="flex flex-col gap-4 border-t pt-4">
                  <dl className="flex flex-col gap-3">
                    <Fact label={t(recovery.newestBackup)}>
                      <bdi className="font-semibold tabular-nums">{formatDateTime(backupAt)}</bdi>
                    </Fact>
                    <Fact label={t(newBusiness.folder)}>
                      <bdi dir="ltr">{backupFolder}</bdi>
                    </Fact>
                  </dl>
                  <p>{t(newBusiness.maybeStrange)}</p>
                  {lastKnown !== null && (
                    <LastInvoiceField
                      value={lastInvoice}
                      onValueChange={setLastInvoice}
                      hint={fill(t(recovery.lastInvoiceHint), { name: lastKnown })}
                      error={isAboutNumber ? error.message : undefined}
                    />
                  )}
                  <Button
                    size="large"
                    onClick={() =>
                      restartAfter(() => ipcClient.recovery.goBack({ lastInvoiceNumber: lastInvoice }))
                    }
                  >
                    {t(recovery.goBack)}
                  </Button>
                </div>
              ) : (
                <p className="text-center text-quiet">{t(recovery.noBackup)}</p>
              )
            }
          </Loaded>
          <Button size="large" onClick={() => restartAfter(() => ipcClient.recovery.returnToOther())}>
            {t(recovery.openOther)}
          </Button>
        </>
      )}
    </AuthPanel>
  )
}
