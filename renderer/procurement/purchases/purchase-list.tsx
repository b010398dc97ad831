/*
 * Shows a page of purchases as a table, or a notice if there are none, with a pager below once
 * they exceed one page. It asks for nothing itself: the request comes from the caller, and a
 * change of page goes back there.
 */
import { Truck } from 'lucide-react'
import type { ComponentProps } from 'react'
import type { PurchaseListResult } from '#contract/purchases.ts'
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard } from '#renderer/ui/page.tsx'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import type { Requested } from '#renderer/ui/use-request.ts'
import { purchases } from '../purchase-labels.ts'
import { PurchaseTable } from './purchase-table.tsx'

/**
 * Takes the table's props except its rows, which come out of the request; the others pass through
 * as `actions`.
 */
interface PurchaseListProps extends Omit<ComponentProps<typeof PurchaseTable>, 'purchases'> {
  readonly request: Requested<PurchaseListResult>
  /**
   * The page asked for, which can be ahead of the one in the last answer.
   */
  readonly page: number
  readonly onPageChange: (page: number) => void
}

export function PurchaseList({ request, page, onPageChange, ...actions }: PurchaseListProps) {
  const t = useT()
  // `shownPage` comes from the answer, so the pager's text fits the rows on display. With 120
  // purchases at 50 a page it counts 3 pages; exactly 50 need no pager.
  const { total, pageSize, page: shownPage } = request.value ?? NO_PAGE
  return (
    <ListCard>
      <Loaded request={request} label={t(common.loading)}>
        {({ items }) =>
          items.length > 0 ? (
            <PurchaseTable purchases={items} {...actions} />
          ) : (
            <EmptyState icon={<Truck />} title={t(purchases.noPurchases)} isNarrowed={request.isNarrowed} />
          )
        }
      </Loaded>
      {total > pageSize && (
        <Pager
          text={fill(t(invoices.position), { page: shownPage, count: Math.ceil(total / pageSize), total })}
          page={page}
          total={total}
          pageSize={pageSize}
          isBusy={request.isBusy}
          onPageChange={onPageChange}
        />
      )}
    </ListCard>
  )
}
