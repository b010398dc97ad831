import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SaleInvoiceListQuery } from '#contract/sales.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { withEInvoices } from './with-e-invoices.ts'

export interface InvoiceFilter {
  readonly search: string
  readonly kind: SaleInvoiceListQuery['kind']
  /** Local days (`2026-12-31`); empty for no bound. */
  readonly from: string
  readonly to: string
}

export const PAGE_SIZE = 25
const FILTER_PAUSE_MS = 250
const NO_FILTER: InvoiceFilter = { search: '', kind: 'all', from: '', to: '' }

export const queryOf = ({ search, kind, from, to }: InvoiceFilter, page: number): SaleInvoiceListQuery => ({
  search: search.trim(),
  kind,
  dateFrom: from || null,
  dateTo: to || null,
  page,
  pageSize: PAGE_SIZE,
})

/** One page of the filtered invoices. A filter waits for the typing to pause; all else loads at once. */
export function useInvoiceList(mayViewEInvoices: boolean, onLoadStart: () => void) {
  const direction = useDirection()
  // `turn` counts the changes, so that asking for the same page again loads it again
  const [{ filter, page, waitMs, turn }, setAsked] = useState({
    filter: NO_FILTER,
    page: 1,
    waitMs: 0,
    turn: 0,
  })
  const ask = (filter: InvoiceFilter, page: number, waitMs = 0) =>
    setAsked(({ turn }) => ({ filter, page, waitMs, turn: turn + 1 }))

  const request = useRequest(
    async () => {
      onLoadStart()
      const query = queryOf(filter, page)
      const isFiltered = Boolean(query.search || query.kind !== 'all' || query.dateFrom || query.dateTo)
      const list = await ipcClient.sales.listInvoices(query)
      return { ...list, items: await withEInvoices(list.items, mayViewEInvoices), isFiltered }
    },
    [turn, direction],
    waitMs,
  )
  return {
    request,
    filter,
    page,
    narrow: (part: Partial<InvoiceFilter>) => ask({ ...filter, ...part }, 1, FILTER_PAUSE_MS),
    showPage: (page: number) => ask(filter, page),
    showAll: () => ask(NO_FILTER, 1),
  }
}

export type InvoiceListing = ReturnType<typeof useInvoiceList>
