/*
 * Translates one task into the props of five dialogs. The task's kind decides which of them is
 * addressed; the others get `open` as false or no purchase. The task belongs to the caller, so
 * closing and completing are only reported upwards.
 */
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { PurchaseReturnDialog } from '../returns/purchase-return-dialog.tsx'
import { QuickSupplierDialog } from '../suppliers/quick-supplier-dialog.tsx'
import { SupplierPaymentDialog } from '../suppliers/supplier-payment-dialog.tsx'
import { NewPurchaseDialog } from './new-purchase/new-purchase-dialog.tsx'
import { PurchasePreviewDialog } from './purchase-preview-dialog.tsx'
import type { PurchaseTask } from './purchase-table.tsx'
import type { SupplierTask } from './supplier-balance-table.tsx'

/**
 * Told apart by `kind`: testing it tells TypeScript whether the task carries a purchase, a
 * supplier or neither.
 */
export type Task = PurchaseTask | SupplierTask | { readonly kind: 'new-purchase' | 'new-supplier' }

interface PurchaseDialogsProps {
  /**
   * Undefined while no dialog is wanted.
   */
  readonly task: Task | undefined
  /** The active ones. */
  readonly suppliers: readonly SafeSupplierSummary[]
  readonly canPrint: boolean
  readonly onClose: () => void
  /**
   * Stands for a new purchase, supplier, return or payment alike; the preview doesn't get it.
   */
  readonly onChanged: () => void
  readonly onLateFailure: (message: string) => void
}

/** The dialogs of the purchases screen. All stay mounted, so that each keeps its entries when it is closed. */
export function PurchaseDialogs({
  task,
  suppliers,
  canPrint,
  onClose,
  onChanged,
  onLateFailure,
}: PurchaseDialogsProps) {
  // Hands a purchase only to the dialog of its kind: during a 'pay' task, asking for 'return' or
  // 'preview' gives undefined.
  const purchaseFor = (kind: PurchaseTask['kind']) => (task?.kind === kind ? task.purchase : undefined)
  // A payment starts from a purchase or from a supplier. For a purchase, the supplier is looked up
  // by id among the active ones and is undefined if it isn't there; for 'pay-supplier' the task
  // brings the supplier, and this is undefined.
  const payable = purchaseFor('pay')
  return (
    <>
      <NewPurchaseDialog
        open={task?.kind === 'new-purchase'}
        suppliers={suppliers}
        onOpenChange={onClose}
        onCompleted={onChanged}
      />
      <QuickSupplierDialog
        open={task?.kind === 'new-supplier'}
        onOpenChange={onClose}
        onCreated={onChanged}
      />
      <PurchaseReturnDialog purchase={purchaseFor('return')} onClose={onClose} onReturned={onChanged} />
      <SupplierPaymentDialog
        open={task?.kind === 'pay' || task?.kind === 'pay-supplier'}
        through="purchases"
        supplier={
          task?.kind === 'pay-supplier'
            ? task.supplier
            : suppliers.find(({ id }) => id === payable?.supplier.id)
        }
        purchase={payable}
        onOpenChange={onClose}
        onCompleted={onChanged}
      />
      <PurchasePreviewDialog
        purchaseId={purchaseFor('preview')?.id}
        canPrint={canPrint}
        onClose={onClose}
        onLateFailure={onLateFailure}
      />
    </>
  )
}
