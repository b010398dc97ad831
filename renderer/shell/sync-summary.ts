import type { OnlineOrdersStatus, SyncFailure } from '#contract/online.ts'
import type { CloudSyncStatus } from '#contract/remote.ts'
import { type Direction, type Label, shellLabel } from '#renderer/ui/language.ts'

type SyncSummary = {
  readonly shown: boolean
  readonly connected: boolean
  readonly pending: number
  readonly failed: number
  readonly pendingOrders: number
  readonly lastSync: string | undefined
  readonly lastError: string | undefined
  readonly failures: readonly SyncFailure[]
}

const LISTED_OUTGOING = 20

/** Combines the status of online orders and central sync; one that hasn't loaded counts as zero. */
export function syncSummary(orders: OnlineOrdersStatus = {}, sync: CloudSyncStatus = {}): SyncSummary {
  const { failed: failedPushes = 0, failures = [] } = orders
  const isOrderingWell = Boolean(orders.active) && isOrderingConnected(orders)
  // `failures` also lists failed pushes, which `failed` already counts
  const ordersToReview = Math.max(0, failures.length - Math.min(failedPushes, LISTED_OUTGOING))
  // a shop without a central server stores its events all the same, and they only pile up
  const central: CloudSyncStatus = sync.enabled ? sync : {}
  return {
    shown: Boolean(orders.active || central.enabled),
    connected: orders.active ? isOrderingWell : Boolean(!central.lastError && central.lastSyncedAt),
    pending: (orders.pendingPushes ?? 0) + (central.pending ?? 0),
    failed: failedPushes + ordersToReview + (central.failed ?? 0),
    pendingOrders: orders.pendingOrders ?? 0,
    lastSync: orders.lastPullAt || central.lastSyncedAt || undefined,
    lastError: (!isOrderingWell && orders.lastError) || central.lastError || undefined,
    failures,
  }
}

/** Polling keeps its last error for good: only one that is newer than the last success counts. */
function isOrderingConnected(status: OnlineOrdersStatus): boolean {
  const { connection, protocol, lastError, lastErrorAt, lastPullAt } = status
  if (protocol) return connection === 'connected'
  return Boolean(lastPullAt) && !(lastError && (lastErrorAt ?? '') >= (lastPullAt ?? ''))
}

export const syncLabels = {
  status: { en: 'Synchronization status', ar: 'حالة المزامنة' },
  title: { en: 'Synchronization', ar: 'حالة المزامنة' },
  online: { en: 'Online', ar: 'متصل' },
  offline: { en: 'Offline', ar: 'غير متصل' },
  lastSync: { en: 'Last successful sync: ', ar: 'آخر مزامنة ناجحة: ' },
  pending: { en: 'Pending events: ', ar: 'عمليات بانتظار الرفع: ' },
  pendingOrders: { en: 'Orders awaiting checkout: ', ar: 'طلبات تنتظر التحصيل: ' },
  failed: { en: 'Failed events: ', ar: 'عمليات متعثرة: ' },
} satisfies Record<string, Label>

/** The indicator's own text: Online · 3 · ⚠ 1. */
export function syncStateText({ connected, pending, failed }: SyncSummary, direction: Direction): string {
  const state = shellLabel(connected ? syncLabels.online : syncLabels.offline, direction)
  return [state, pending, ...(failed > 0 ? [`⚠ ${failed}`] : [])].join(' · ')
}
