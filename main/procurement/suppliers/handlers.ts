/*
 * Binds the supplier channels to SupplierService, each with the permission it requires. The
 * handlers hold no rules of their own: they pass on the input, and the actor where the service
 * takes one. Recording a payment is offered on two channels with separate permissions, which both
 * end in recordPayment.
 */
import type { RecordSupplierPaymentInput } from '#contract/supplier-accounts.ts'
import { type Handler, handler } from '#main/runtime/index.ts'
import type { SupplierService } from './supplier-service.ts'

export function supplierHandlers(supplier: SupplierService): readonly Handler[] {
  // This reads the supplier's card as it now stands and records no payment. Both payment channels
  // share it, so they must answer alike.
  const cardAgain = { answerAgain: ({ supplierId }: RecordSupplierPaymentInput) => supplier.get(supplierId) }
  return [
    handler('suppliers:list', 'suppliers.read', query => supplier.list(query)),
    handler('suppliers:get', 'suppliers.read', id => supplier.get(id)),
    handler('suppliers:create', 'suppliers.create', (input, actor) => supplier.create(input, actor)),
    handler('suppliers:update', 'suppliers.update', (input, actor) => supplier.update(input, actor)),
    handler('suppliers:disable', 'suppliers.disable', (id, actor) => supplier.setActive(id, false, actor)),
    handler('suppliers:enable', 'suppliers.disable', (id, actor) => supplier.setActive(id, true, actor)),
    handler(
      'suppliers:record-payment',
      'suppliers.pay',
      (input, actor) => supplier.recordPayment(input, actor),
      cardAgain,
    ),
    handler('suppliers:purchase-history', 'suppliers.read', query => supplier.purchaseHistory(query)),
    handler('suppliers:statement', 'suppliers.read', id => supplier.statement(id)),
    handler('suppliers:report', 'suppliers.read', () => supplier.report()),

    handler(
      'purchases:record-payment',
      'purchases.pay',
      (input, actor) => supplier.recordPayment(input, actor),
      cardAgain,
    ),
    handler('purchases:attachment', 'any user', (id, actor) => supplier.attachment(id, actor)),
  ]
}
