/*
 * Shows the e-invoices still due to be sent, drawn from two sources. The number waiting comes with
 * the status that the parent passes in, while the rows are fetched here when the tab is shown.
 * Either source can be empty while the other isn't, so the tab calls the queue empty only when
 * both are.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ZatcaQueueRow } from '#contract/zatca-status.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { tabLabels } from '../portal-labels.ts'
import { Box } from '../portal-pieces.tsx'
import type { TabProps } from '../portal-status.ts'
import { InEnglish } from './in-english.tsx'

export function QueueTab({ status }: Pick<TabProps, 'status'>) {
  // This count is as old as the parent's status, so it can differ from the rows, which are fetched
  // on their own.
  const { pending } = status.stats
  const { value: rows, error, isBusy } = useRequest(() => ipcClient.zatca.queue(), [])
  if (isBusy) return <BusyLine className="late py-10">…</BusyLine>
  return (
    <InEnglish>
      <Box title="Offline Queue">
        {error && <Alert>{error}</Alert>}
        {pending > 0 && <WaitingInvoices count={pending} />}
        {rows?.length === 0 && pending === 0 && <p className="text-quiet">Queue is empty</p>}
        <ul className="divide-y empty:hidden">
          {rows?.map(row => (
            <QueueLine key={row.id} {...row} />
          ))}
        </ul>
      </Box>
    </InEnglish>
  )
}

/** They are sent again from their own records, so the queue doesn't hold them. */
const WaitingInvoices = ({ count }: { readonly count: number }) => (
  <p className="text-warn">
    E-invoices waiting to be sent: {count}. They are listed under “<Arabic>{tabLabels.invoices}</Arabic>”.
  </p>
)

/**
 * The badge is fixed text and doesn't depend on the row. What tells two lines apart is the
 * invoice, its time and its number of retries.
 */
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
