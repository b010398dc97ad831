/*
 * Puts the filters, an error line, the table and the pager together for one listing. The listing
 * owns the request, the filter and the page; changes in the filters go to its `narrow` and page
 * turns to its `showPage`, and the new state comes back through the props.
 */
import { ReceiptText } from 'lucide-react'
import { Alert } from '#renderer/ui/alert.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard } from '#renderer/ui/page.tsx'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import { InvoiceFilterBar } from './invoice-filter-bar.tsx'
import { invoices } from './invoice-labels.ts'
import { InvoiceTable } from './invoice-table.tsx'
import { type InvoiceListing, PAGE_SIZE } from './use-invoice-list.ts'
import type { ShownInvoice } from './with-e-invoices.ts'

interface InvoiceListProps {
  readonly listing: InvoiceListing
  readonly error: string | undefined
  readonly onOpen: (sale: ShownInvoice) => void
}

/** The invoice table with its filters and pager. */
export function InvoiceList({ listing, error, onOpen }: InvoiceListProps) {
  const t = useT()
  const { request, filter, narrow } = listing
  // Before the first answer there is no value, and `NO_PAGE` stands in so that both can be read.
  const { total, page } = request.value ?? NO_PAGE
  // The filters stand outside `Loaded`, so they do not depend on the state of the request. The
  // position text uses the page of the answer, while the pager gets the page of the listing. With
  // a page size of 50, say, 101 invoices make 3 pages, and exactly 50 need no pager.
  return (
    <>
      <InvoiceFilterBar filter={filter} total={request.value?.total} onChange={narrow} />
      {error && <Alert>{error}</Alert>}
      <ListCard>
        <Loaded request={request} label={t(invoices.loading)}>
          {({ items, isFiltered }) =>
            items.length > 0 ? (
              <InvoiceTable sales={items} onOpen={onOpen} />
            ) : (
              <EmptyState
                icon={<ReceiptText />}
                title={t(isFiltered ? invoices.noMatches : invoices.noInvoices)}
              />
            )
          }
        </Loaded>
        {total > PAGE_SIZE && (
          <Pager
            text={fill(t(invoices.position), { page, count: Math.ceil(total / PAGE_SIZE), total })}
            page={listing.page}
            total={total}
            pageSize={PAGE_SIZE}
            isBusy={request.isBusy}
            onPageChange={listing.showPage}
          />
        )}
      </ListCard>
    </>
  )
}
