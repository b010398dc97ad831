import type { SafeCustomerSummary } from '#contract/customers.ts'
import { CustomerDetailDialog } from './customer-detail-dialog.tsx'
import { CreateCustomerDialog, EditCustomerDialog } from './customer-form-dialog.tsx'
import { CustomerPaymentDialog } from './customer-payment-dialog.tsx'
import { CustomerStatusDialog } from './customer-status-dialog.tsx'

/** Which dialog of the customers page is open, and for whom. */
export type CustomerTask =
  | { readonly kind: 'create' }
  | { readonly kind: 'view' | 'edit' | 'pay' | 'toggle'; readonly customer: SafeCustomerSummary }

interface CustomerDialogProps {
  readonly task: CustomerTask
  readonly onClose: () => void
  readonly onChanged: () => void
}

/** Mounted only while open, so each dialog starts afresh. */
export function CustomerDialog({ task, ...ends }: CustomerDialogProps) {
  switch (task.kind) {
    case 'create':
      return <CreateCustomerDialog {...ends} />
    case 'view':
      return <CustomerDetailDialog customerId={task.customer.id} onClose={ends.onClose} />
    case 'edit':
      return <EditCustomerDialog customer={task.customer} {...ends} />
    case 'pay':
      return <CustomerPaymentDialog customer={task.customer} {...ends} />
    case 'toggle':
      return <CustomerStatusDialog customer={task.customer} {...ends} />
  }
}
