import { ipcClient } from '#bridge/ipc-client.ts'
import type { ZatcaQueueRow } from '#contract/zatca-status.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { Box } from '../portal-pieces.tsx'
import { InEnglish } from './in-english.tsx'

export function QueueTab() {
  const { value: rows, error, isBusy } = useRequest(() => ipcClient.zatca.queue(), [])
  if (isBusy) return <BusyLine className="late py-10">…</BusyLine>
  return (
    <InEnglish>
      <Box title="Offline Queue">
        {error && <Alert>{error}</Alert>}
        {rows?.length === 0 && <p className="text-quiet">Queue is empty</p>}
        <ul className="divide-y empty:hidden">
          {rows?.map(row => (
            <QueueLine key={row.id} {...row} />
          ))}
        </ul>
      </Box>
    </InEnglish>
  )
}

const QueueLine = ({ invoiceId, createdAt, retryCount }: ZatcaQueueRow) => (
  <li className="flex items-center justify-between gap-4 py-2">
    <div className="min-w-0">
      <p className="font-semibold wrap-anywhere">{invoiceId}</p>
      <p className="text-small text-quiet tabular-nums">{formatDateTime(createdAt)}</p>
    </div>
    <div className="text-end">
      <Badge tone="warn">PENDING</Badge>
      <p className="text-small text-quiet tabular-nums">Retry: {retryCount}</p>
    </div>
  </li>
)
