/*
 * Reads an invoice out of an event; a wrong shape gives undefined instead of an exception.
 */
import { z } from 'zod'

const invoiceSchema = z.object({
  saleId: z.string().min(1),
  invoiceNumber: z.string().min(1),
  totalCents: z.int().min(0),
  paidCents: z.int().min(0),
  paymentMethods: z.array(z.string().min(1)).min(1),
})

export const readInvoice = (event: unknown) => invoiceSchema.safeParse(event).data
