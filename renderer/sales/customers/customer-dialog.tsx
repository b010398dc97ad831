/*
 * Picks the dialog that belongs to the customers page's current task. The page holds the task; the
 * dialogs report back through onClose, or through onChanged after a change that makes the list
 * outdated.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import type { AccountAction } from '#renderer/ui/account-actions.tsx'
import { AccountStatusDialog } from '#renderer/ui/account-status-dialog.tsx'
import { CustomerDetailDialog } from './customer-detail-dialog.tsx'
import { CustomerFormDialog } from './customer-form-dialog.tsx'
import { customers } from './customer-labels.ts'
import { CustomerPaymentDialog } from './customer-payment-dialog.tsx'

/** Which dialog of the customers page is open, and for whom. */
export type CustomerTask =
  { readonly kind: 'create' } | { readonly kind: AccountAction; readonly customer: SafeCustomerSummary }

interface CustomerDialogProps {
  readonly task: CustomerTask
  readonly onClose: () => void
  readonly onChanged: () => void
}

/**
 * The messages hold the placeholder {name}; `unnamed` is there for a customer without one.
 */
const STATUS_LABELS = {
  disable: customers.disableCustomer,
  enable: customers.reEnableCustomer,
  disableMessage: customers.disableMessage,
  enableMessage: customers.enableMessage,
  unnamed: customers.thisCustomer,
}

/** Mounted only while open, so each dialog starts afresh. */
export function CustomerDialog({ task, ...ends }: CustomerDialogProps) {
  // The kind also tells whether there is a customer: `create` has none, so its form opens empty.
  // There is no default, so a new kind needs a case of its own.
  switch (task.kind) {
    case 'create':
      return <CustomerFormDialog {...ends} />
    case 'view':
      // Gets no onChanged, since viewing changes nothing.
      return <CustomerDetailDialog customerId={task.customer.id} onClose={ends.onClose} />
    case 'edit':
      return <CustomerFormDialog customer={task.customer} {...ends} />
    case 'pay':
      return <CustomerPaymentDialog customer={task.customer} {...ends} />
    case 'toggle':
      return (
        <AccountStatusDialog
          account={task.customer}
          labels={STATUS_LABELS}
          requests={ipcClient.customers}
          {...ends}
        />
      )
  }
}
