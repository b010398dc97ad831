/*
 * Lets the user begin a new business empty, go back to a backup that was found, or return to the
 * business used before. The search for a backup starts with the page, and only the part inside
 * Loaded waits for it, so the other two ways can be taken at once. All three requests go through
 * useWayBack, which also holds the typed invoice number. While one runs, and until the application
 * starts again, a busy line replaces all the choices.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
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
import { newBusiness } from './new-business-labels.ts'
import { recovery } from './recovery-labels.ts'
import { useWayBack } from './use-way-back.tsx'

/** Stands in the window when a business is chosen for the first time, and backups of one like it lie among the documents. */
export function NewBusinessPage() {
  const t = useT()
  // The empty list means that the search runs once for this page, which has no button to repeat
  // it.
  const offer = useRequest(() => ipcClient.recovery.offer(), [])
  // The default fills in only when useWayBack has no message, so a failed request hides an earlier
  // failure of the search. An error about the invoice number isn't in this message, as the
  // number's field shows it.
  const { isBusy, isRestarting, error = offer.error, ...wayBack } = useWayBack()
  return (
    <AuthPanel
      eyebrow={t(newBusiness.isNew)}
      title={t(newBusiness.title)}
      description={t(newBusiness.description)}
    >
      {isBusy ? (
        <BusyLine className="py-8">{t(isRestarting ? recovery.restarting : recovery.preparing)}</BusyLine>
      ) : (
        <>
          {error && <Alert>{error}</Alert>}
          <div className="flex flex-col gap-1">
            <Button look="primary" size="large" onClick={wayBack.beginAnew}>
              {t(recovery.beginAnew)}
            </Button>
            <p className="text-center text-small text-quiet">{t(recovery.beginAnewHint)}</p>
          </div>
          <Loaded request={offer} label={t(recovery.looking)}>
            {found =>
              found.backupAt ? (
                <div className="flex flex-col gap-4 border-t pt-4">
                  <dl className="flex flex-col gap-3">
                    <Fact label={t(recovery.newestBackup)}>
                      <bdi className="font-semibold tabular-nums">{formatDateTime(found.backupAt)}</bdi>
                    </Fact>
                    <BackupFromElsewhere {...found} />
                  </dl>
                  {wayBack.numberField(found.lastInvoice)}
                  <Button size="large" onClick={wayBack.goBack}>
                    {t(recovery.goBack)}
                  </Button>
                </div>
              ) : (
                <p className="text-center text-quiet">{t(recovery.noBackup)}</p>
              )
            }
          </Loaded>
          <Button size="large" onClick={wayBack.returnToOther}>
            {t(recovery.openOther)}
          </Button>
        </>
      )}
    </AuthPanel>
  )
}
