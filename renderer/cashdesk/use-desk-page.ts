import { useState } from 'react'
import type { CashSessionListQuery } from '#contract/cash.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

const HISTORY_LENGTH = 50

/** What the "shifts" and the "cash" requests have in common. */
interface DeskRequests<Status, Report, Row> {
  status(): Promise<Status>
  report(): Promise<Report>
  list(query: CashSessionListQuery): Promise<{ items: Row[] }>
  get(id: string): Promise<Row>
}

export type DeskPage<Status, Report, Row> = ReturnType<typeof useDeskPage<Status, Report, Row>>

/** The data of the shifts page or the cash page: status, report and history, loaded together. */
export function useDeskPage<Status, Report, Row>(requests: DeskRequests<Status, Report, Row>) {
  const [filter, setFilter] = useState<CashSessionListQuery['status']>('closed')
  const [detail, setDetail] = useState<Row>()
  /** Requests made on the page itself, outside its dialogs. */
  const action = useAction()
  const request = useRequest(async () => {
    action.clearError()
    const [status, report, { items: history }] = await Promise.all([
      requests.status(),
      requests.report(),
      requests.list({ status: filter, page: 1, pageSize: HISTORY_LENGTH }),
    ])
    return { status, report, history }
  }, [filter, useDirection()])

  return {
    request,
    error: action.error?.message ?? request.error,
    filter,
    setFilter,
    detail,
    showDetail: (id: string) => action.run(async () => setDetail(await requests.get(id))),
    closeDetail: () => setDetail(undefined),
    run: action.run,
  }
}
