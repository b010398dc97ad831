/*
 * Asks for confirmation and then disables an active customer or enables a disabled one. `isActive`
 * decides the texts, the look and the request alike, so they can't contradict each other.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { customers } from './customer-labels.ts'

interface CustomerStatusDialogProps {
  readonly customer: SafeCustomerSummary
  readonly onClose: () => void
  readonly onChanged: () => void
}

/** Confirms disabling or re-enabling a customer. */
export function CustomerStatusDialog({ customer, onClose, onChanged }: CustomerStatusDialogProps) {
  const t = useT()
  // Keeps the busy state and the error of the request, which the dialog shows.
  const toggling = useAction()
  const { id, isActive } = customer
  // isolated: the name may be in the other script than the sentence
  const name = `\u2068${customer.name || t(customers.thisCustomer)}\u2069`
  // Names the wanted state instead of flipping the stored one: confirming twice asks for the same
  // thing.
  const toggle = () => (isActive ? ipcClient.customers.disable(id) : ipcClient.customers.enable(id))
  return (
    <ConfirmActionDialog
      open
      title={t(isActive ? customers.disableCustomer : customers.reEnableCustomer)}
      description={fill(t(isActive ? customers.disableMessage : customers.enableMessage), { name })}
      actionLabel={t(isActive ? common.disable : common.enable)}
      destructive={isActive}
      isSubmitting={toggling.isBusy}
      error={toggling.error?.message}
      onOpenChange={onClose}
      onConfirm={async () => {
        // A failed request doesn't reach onChanged, so the dialog stays open with the error in it.
        if (await toggling.run(toggle)) onChanged()
      }}
    />
  )
}
