/*
 * Shows how far the shop's data has reached the central server, and lets the user load that status
 * again or start a sync. The outer component decides by permission whether anything is drawn at
 * all, the inner one loads and draws. A sync is followed by a reload of the status, so the card
 * shows the state after it.
 */
import { CloudUpload, RefreshCw } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { Card } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { sync as labels } from './sync-labels.ts'
import { syncReason } from './sync-reasons.ts'
import { syncState } from './sync-state.ts'

interface CloudSyncPanelProps {
  readonly actor: AuthenticatedUser
}

/** What has reached the central server. Whoever may not see sales sees none of it. */
export function CloudSyncPanel({ actor }: CloudSyncPanelProps) {
  // The check stands outside SyncPanel because that component asks for the status as soon as it is
  // mounted. Without sales.read it is never mounted, so no request goes out.
  const { may } = usePermissions(actor)
  return may('sales.read') ? <SyncPanel mayRetry={may('sales.complete')} /> : null
}

/**
 * With mayRetry false, the state and the refresh button remain and only the button that starts a
 * sync is left out.
 */
function SyncPanel({ mayRetry }: { readonly mayRetry: boolean }) {
  const t = useT()
  // a failed load keeps the last state
  const { value: status, isBusy: isLoading, reload } = useRequest(ipcClient.cloudSync.status, [])
  const { isBusy: isSyncing, error, run } = useAction()
  // Either kind of work disables both buttons, so a refresh and a sync can't be started on top of
  // each other. The icon turns for a sync only, which is why isSyncing is kept apart.
  const isBusy = isSyncing || isLoading
  const syncNow = () =>
    run(async () => {
      // If this fails, the reload below is skipped: the card keeps the status it had, and the
      // message appears at its foot.
      await ipcClient.cloudSync.now()
      await reload()
    })
  // The status is undefined until the first load succeeds. The state line is drawn even then, as
  // syncState takes undefined too, while the time and the last error wait for a value.
  return (
    <Card className="flex flex-col gap-4 p-5">
      <div>
        <h3 className="flex items-center gap-2 font-semibold">
          <CloudUpload className="size-5 text-quiet" aria-hidden />
          {t(labels.title)}
        </h3>
        <p className="text-quiet">{t(labels.description)}</p>
      </div>
      <div className="rounded-medium bg-sunken px-4 py-3 wrap-anywhere">
        <h4 className="text-small text-quiet">{t(common.status)}</h4>
        <p className="font-medium">{t(syncState(status))}</p>
        {status?.lastSyncedAt && (
          <p className="text-small text-quiet">
            {t(labels.lastSync)}
            <bdi className="tabular-nums">{formatDateTime(status.lastSyncedAt)}</bdi>
          </p>
        )}
        {status?.lastError && (
          <p className="text-small text-bad">
            <OwnDirection>{t(syncReason(status.lastError))}</OwnDirection>
          </p>
        )}
      </div>
      <div className="flex flex-wrap gap-2">
        {mayRetry && (
          <Button disabled={isBusy} onClick={syncNow}>
            <RefreshCw className={classes(isSyncing && 'animate-spin')} aria-hidden />
            {t(labels.syncNow)}
          </Button>
        )}
        <Button disabled={isBusy} onClick={reload}>
          {t(common.refresh)}
        </Button>
      </div>
      {error && <Alert>{error.message}</Alert>}
    </Card>
  )
}
