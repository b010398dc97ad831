/*
 * Lists a customer's documents as a table, in the order they are passed in, or says that there are
 * none. It loads nothing itself: the caller hands over the documents.
 */
import { formatMoney } from '#common/format-money.ts'
import type { CustomerSaleHistoryItem } from '#contract/customers.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { ListCard } from '#renderer/ui/page.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { customers } from './customer-labels.ts'

interface CustomerHistoryProps {
  readonly documents: readonly CustomerSaleHistoryItem[]
}

/** A customer's sales, returns and debit notes. */
export function CustomerHistory({ documents }: CustomerHistoryProps) {
  const t = useT()
  // Decided before the table is built, so no bare column heads stand over an empty list.
  if (documents.length === 0)
    return (
      <ListCard>
        <EmptyState title={t(customers.noDocuments)} />
      </ListCard>
    )
  // The type's label is found by using saleType as a key of `common`, so a new type needs a label
  // of that name. The paid column doesn't show amountPaid as it is: for a total of 100 with 30
  // still due, paidOf gives 70, whatever amountPaid says.
  return (
    <ListCard>
      <RecordTable
        rows={documents}
        columns={[
          { title: t(common.invoice), kind: 'code', cell: ({ invoiceNumber }) => invoiceNumber ?? '—' },
          { title: t(common.type), cell: ({ saleType }) => t(common[saleType]) },
          { title: t(common.total), kind: 'money', cell: ({ total }) => formatMoney(total) },
          { title: t(common.paid), kind: 'money', cell: document => formatMoney(paidOf(document)) },
          { title: t(common.due), kind: 'money', cell: ({ balanceDue }) => formatMoney(balanceDue) },
          {
            title: t(common.date),
            kind: 'date',
            cell: ({ completedAt }) => formatOptionalTime(completedAt),
          },
        ]}
      />
    </ListCard>
  )
}

/** `amountPaid` also counts the tender "credit", which is the part that is still due. */
const paidOf = ({ total, amountPaid, balanceDue }: CustomerSaleHistoryItem): number =>
  balanceDue > 0 ? total - balanceDue : amountPaid
