/*
 * Sums up the receiver in one line of label and value pairs, built as a list first so that
 * optional facts can drop out without leaving a stray separator.
 */
import type { OnlineOrdersStatus } from '#contract/online.ts'
import { syncReason } from '#renderer/remote/sync-reasons.ts'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { receiver as labels } from './receiver-labels.ts'

export function ReceiverState({ status }: { readonly status: OnlineOrdersStatus }) {
  const t = useT()
  const { active, lastPullAt = null, pendingPushes = 0, lastError } = status
  // State and last pull are listed in any case. With 3 pending updates and no error the list has
  // three pairs; with 0 pending and no error it has two. The const assertion keeps each entry a
  // pair, so label and value keep their own types.
  const facts = [
    [labels.state, t(active ? labels.receiving : labels.stopped)],
    [labels.lastPull, formatOptionalTime(lastPullAt)],
    ...(pendingPushes > 0 ? ([[labels.pendingPushes, pendingPushes]] as const) : []),
    ...(lastError ? ([[labels.lastError, t(syncReason(lastError))]] as const) : []),
  ] as const
  return (
    <p className="text-quiet wrap-anywhere tabular-nums">
      {facts.map(([label, value], place) => (
        <span key={label.en}>
          {place > 0 && ' · '}
          {t(label)}: <bdi>{value}</bdi>
        </span>
      ))}
    </p>
  )
}
