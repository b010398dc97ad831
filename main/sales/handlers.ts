/*
 * Joins the request handlers of sales into one list: some are wired here to the sale and ticket
 * services, and the groups for corrections, returns, invoices and customers are spread in after
 * them. Handlers that depend on who asks pass the actor on as well.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { correctionHandlers } from './corrections/handlers.ts'
import { customerHandlers } from './customers/handlers.ts'
import { invoiceHandlers } from './invoices/handlers.ts'
import { returnsHandlers } from './returns/handlers.ts'
import type { SalesServices } from './services.ts'

export const salesHandlers = ({
  sale,
  tickets,
  corrections,
  returns,
  invoices,
  customer,
}: SalesServices): readonly Handler[] => [
  handler('sales:get', 'sales.read', id => sale.get(id)),
  handler('sales:complete', 'sales.complete', (input, actor) => sale.complete(input, actor), {
    // Uses just the id, as a string, and ignores the input.
    answerAgain: (_, id) => sale.completeAgain(String(id)),
  }),
  handler('sales:list-suspended', 'sales.read', (_, actor) => tickets.listSuspended(actor)),
  handler('sales:cancel', 'sales.cancel', (id, actor) => tickets.cancel(id, actor)),
  handler('sales:hold-ticket', 'sales.read', input => tickets.hold(input)),
  ...correctionHandlers(corrections),
  ...returnsHandlers(returns),
  ...invoiceHandlers(invoices),
  ...customerHandlers(customer),
]
