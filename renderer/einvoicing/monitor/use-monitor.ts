import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ZatcaMonitorQuery } from '#contract/zatca-monitor.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import type { Outcome } from '../outcome-line.tsx'
import { resendOutcome } from './monitor-texts.ts'

const FIRST_QUERY: ZatcaMonitorQuery = { filter: 'all', search: '', page: 1, pageSize: 25 }

/** A page of the e-invoices, the one that is open, and its resend. */
export function useMonitor(onRecount: () => Promise<void>) {
  const [query, setQuery] = useState(FIRST_QUERY)
  // `turn` counts the clicks, so that opening the same record again loads it again
  const [opened, setOpened] = useState<{ id?: string; turn: number }>({ turn: 0 })
  const [outcome, setOutcome] = useState<Outcome>()
  const list = useRequest(() => ipcClient.zatca.monitor(query), [query.filter, query.search, query.page])
  const detail = useRequest(
    async () => (opened.id ? await ipcClient.zatca.monitorDetail({ id: opened.id }) : null),
    [opened.id, opened.turn],
  )
  const resending = useAction()
  const refresh = () => Promise.all([list.reload(), onRecount()])

  return {
    query,
    list,
    detail: opened.id ? detail.value : null,
    /** Changes when a click's detail has arrived, but not when the open one is reloaded. */
    detailKey: detail.answered,
    isResending: resending.isBusy,
    outcome,
    error: resending.error?.message ?? detail.error ?? list.error,
    refresh,
    narrow: (part: Partial<Pick<ZatcaMonitorQuery, 'filter' | 'search'>>) =>
      setQuery({ ...query, ...part, page: 1 }),
    showPage: (page: number) => setQuery({ ...query, page }),
    open(id: string) {
      setOutcome(undefined)
      resending.clearError()
      setOpened(({ turn }) => ({ id, turn: turn + 1 }))
    },
    close: () => setOpened(({ turn }) => ({ turn })),
    resend: (id: string) =>
      resending.run(async () => {
        setOutcome(undefined)
        setOutcome(resendOutcome(await ipcClient.zatca.resend({ id })))
        // the outcome must not stand above another record that was opened meanwhile
        setOpened(({ turn }) => ({ id, turn }))
        await Promise.all([refresh(), detail.reload()])
      }),
  }
}
