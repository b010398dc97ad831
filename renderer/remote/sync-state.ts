import type { CloudSyncStatus } from '#contract/remote.ts'
import { fill, type Label } from '#renderer/ui/language.ts'
import { sync } from './sync-labels.ts'

/** Events that failed need a look, so they go before those that wait. */
export function syncState(status: CloudSyncStatus | undefined): Label {
  if (!status) return sync.unknown
  const { enabled, failed = 0, pending = 0 } = status
  if (!enabled) return sync.disabled
  if (failed > 0) return counted(sync.failed, failed)
  return pending > 0 ? counted(sync.pending, pending) : sync.synced
}

const counted = ({ en, ar }: Label, count: number): Label => ({
  en: fill(en, { count }),
  ar: fill(ar, { count }),
})
