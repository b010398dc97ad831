/*
 * Ties each customer channel to the permission it requires and to the service method that answers
 * it. Changes pass the actor on for the audit record; reads have no use for it.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { CustomerService } from './customer-service.ts'

/**
 * Enabling asks for `customers.disable` too, so whoever may switch a customer off may also switch
 * the customer on again.
 */
export const customerHandlers = (customer: CustomerService): readonly Handler[] => [
  handler('customers:list', 'customers.read', query => customer.list(query)),
  handler('customers:get', 'customers.read', id => customer.get(id)),
  handler('customers:create', 'customers.create', (input, actor) => customer.create(input, actor)),
  handler('customers:update', 'customers.update', (input, actor) => customer.update(input, actor)),
  handler('customers:disable', 'customers.disable', (id, actor) => customer.setActive(id, false, actor)),
  handler('customers:enable', 'customers.disable', (id, actor) => customer.setActive(id, true, actor)),
  handler('customers:record-payment', 'customers.pay', (input, actor) =>
    customer.recordPayment(input, actor),
  ),
  handler('customers:sales-history', 'customers.read', query => customer.salesHistory(query)),
  handler('customers:statement', 'customers.read', id => customer.statement(id)),
  handler('customers:report', 'customers.read', () => customer.report()),
]
