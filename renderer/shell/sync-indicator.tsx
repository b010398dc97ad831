/*
 * Polls the status of online orders and of central sync, merges the two answers into one summary
 * and shows it as a small button that opens a dialog with the details. The button and the dialog
 * read the same summary, so they can't disagree. A retry asks both services to sync at once and
 * then reads both statuses again.
 */
import { Cloud, CloudOff, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { syncReason } from '#renderer/remote/sync-reasons.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { usePoll } from '#renderer/ui/use-poll.ts'
import { syncLabels, syncStateText, syncSummary } from './sync-summary.ts'

/**
 * Also the longest that a status on screen normally lags behind, apart from a retry, which
 * refreshes at once.
 */
const EVERY_MS = 10_000

interface SyncIndicatorProps {
  /**
   * Just the permissions are needed, to decide whether polling makes sense at all.
   */
  readonly user: Pick<AuthenticatedUser, 'permissions'>
}

/** The connection status of online orders and central sync; hidden while both are off. */
export function SyncIndicator({ user }: SyncIndicatorProps) {
  const t = useT()
  const direction = useDirection()
  // Separate from the polled values, so a new answer updates the open dialog in place instead of
  // closing it.
  const [isOpen, setOpen] = useState(false)
  const { isBusy, run } = useAction()
  // the service would refuse and log every poll of staff who may not see sales
  const mayRead = !isWebClient && user.permissions.includes('sales.read')
  // With no answer yet the value is undefined, which `syncSummary` takes as an empty status.
  const orders = usePoll(() => ipcClient.onlineOrders.status(), EVERY_MS, mayRead)
  const cloud = usePoll(() => ipcClient.cloudSync.status(), EVERY_MS, mayRead)
  const summary = syncSummary(orders.value, cloud.value)
  // Has to stay below all the hooks: React needs the same hooks in the same order on each render,
  // and `shown` changes as answers arrive. Without the right to read, nothing is polled and the
  // indicator stays hidden.
  if (!summary.shown) return null

  const retry = () =>
    run(async () => {
      // `allSettled` lets one service fail without hiding the result of the other or skipping the
      // refresh below. A failed sync therefore doesn't reject here; it shows through the status
      // that is read next.
      await Promise.allSettled([ipcClient.onlineOrders.syncNow(), ipcClient.cloudSync.now()])
      // After both attempts have ended, so that the statuses include their outcome; otherwise the
      // dialog would keep the old figures until the next poll.
      await Promise.all([orders.refresh(), cloud.refresh()])
    })
  // `as const` makes each row a pair of label and value, so that the list can take it apart with
  // the right types. The labels already end in a colon and a space, and their English text serves
  // as the React key, so it must differ between rows.
  const lines = [
    [syncLabels.lastSync, formatOptionalTime(summary.lastSync ?? null)],
    [syncLabels.pending, summary.pending],
    [syncLabels.pendingOrders, summary.pendingOrders],
    [syncLabels.failed, summary.failed],
  ] as const
  return (
    <>
      <Button
        look="ghost"
        size="small"
        aria-label={t(syncLabels.status)}
        className="tabular-nums"
        onClick={() => setOpen(true)}
      >
        {summary.connected ? (
          <Cloud className="text-good" aria-hidden />
        ) : (
          <CloudOff className="text-warn" aria-hidden />
        )}
        {syncStateText(summary, direction)}
      </Button>
      <Dialog
        open={isOpen}
        onOpenChange={setOpen}
        title={t(syncLabels.title)}
        footer={
          <Button disabled={isBusy} onClick={retry}>
            <RefreshCw className={classes(isBusy && 'animate-spin')} aria-hidden />
            {t(common.retry)}
          </Button>
        }
      >
        <ul className="space-y-1.5">
          {lines.map(([label, value]) => (
            <li key={label.en} className="text-quiet">
              {t(label)}
              <bdi className="font-medium text-ink tabular-nums">{value}</bdi>
            </li>
          ))}
        </ul>
        {summary.lastError && (
          <p className="mt-3 text-bad wrap-anywhere">
            <OwnDirection>{t(syncReason(summary.lastError))}</OwnDirection>
          </p>
        )}
        {summary.failures.length > 0 && (
          <ul className="mt-3 max-h-36 space-y-1 overflow-y-auto rounded-medium bg-sunken px-3 py-2 text-small wrap-anywhere">
            {summary.failures.map(({ orderId, orderNumber, error }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: an order can fail more than once
              <li key={index}>
                <bdi className="font-mono">{orderNumber ? `#${orderNumber}` : orderId.slice(-8)}</bdi>:{' '}
                <bdi>{t(syncReason(error))}</bdi>
              </li>
            ))}
          </ul>
        )}
      </Dialog>
    </>
  )
}
