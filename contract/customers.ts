/*
 * Holds what both halves agree on about customers: the schemas of requests and results, the types
 * inferred from them, and the channels that tie the two together. Requests are trimmed, checked
 * and given defaults here, while results describe the summary, history, statement and report that
 * come back. New customers and changes share their buyer fields and name rule but differ in
 * defaults, since a change must be able to leave a field alone. The summary is the common base:
 * the detail extends it, the statement embeds it, and the channels that write answer with it.
 */
import { z } from 'zod'
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import { isoDateTimeSchema, moneySchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { productStatusFilterSchema } from './products.ts'
import { saleTypeSchema } from './sale-record.ts'
import { optionalText, statementLine, statementTotals, trimmedText } from './shared-fields.ts'

/**
 * Exported apart from the payment request, so the same three methods can be used elsewhere; a
 * value added here is at once accepted by `customers:record-payment`.
 */
export const customerPaymentMethodSchema = z.enum(['cash', 'card', 'transfer'])
export type CustomerPaymentMethod = z.infer<typeof customerPaymentMethodSchema>

/** A field that was emptied clears the number; spaces alone are refused as a wrong one. */
const optionalNumber = (pattern: RegExp, message: string) =>
  z
    .string()
    .refine(text => text === '' || pattern.test(text.trim()), message)
    .transform(text => text.trim() || null)
    .nullish()

/** What a standard tax invoice says of its buyer. */
const buyerDetailsSchema = {
  vatNumber: optionalNumber(SAUDI_VAT_REGEX, schemaText(formMessages.vatNumber)),
  crNumber: optionalText(20),
  street: optionalText(120),
  buildingNumber: optionalNumber(/^[0-9]{4}$/, schemaText(formMessages.buildingNumber)),
  district: optionalText(80),
  city: optionalText(80),
  postalCode: optionalNumber(/^[0-9]{5}$/, schemaText(formMessages.postalCode)),
}

/**
 * Shared by creation and change, so that a name accepted for a new customer is accepted again when
 * it is edited. The limits 1 and 120 are also spelled out in both languages of
 * `formMessages.customerName` and have to be changed together with it.
 */
const customerNameSchema = trimmedText(1, 120, schemaText(formMessages.customerName))

/**
 * Without a credit limit the customer gets 0, as in `{ name: 'Noor' }`, which parses to `{ name:
 * 'Noor', creditLimit: 0 }`. The other optional fields stay absent when they are not sent.
 */
export const createCustomerInputSchema = z.object({
  name: customerNameSchema,
  phone: optionalText(32),
  creditLimit: moneySchema.default(0),
  ...buyerDetailsSchema,
})
/**
 * This is the parsed form, in which `creditLimit` is always present. What a screen has to pass is
 * the input form, taken by `ArgumentsOf`, where it may be left out.
 */
export type CreateCustomerInput = z.infer<typeof createCustomerInputSchema>

/** A patch: a field left out keeps its value. */
export const updateCustomerInputSchema = z.object({
  customerId: recordIdSchema,
  name: customerNameSchema.optional(),
  phone: optionalText(32),
  creditLimit: moneySchema.optional(),
  ...buyerDetailsSchema,
})
/**
 * Absent and null mean different things here: `postalCode` left out keeps the stored value, while
 * null, which an emptied field is turned into, clears it. Code that handles a change must
 * therefore not treat undefined and null alike.
 */
export type UpdateCustomerInput = z.infer<typeof updateCustomerInputSchema>

/**
 * Both fields have defaults, so `{}` is a complete query and asks for active customers. The
 * payload itself can't be missing, though, because `customersList` names no `absent` value.
 */
const customerListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('active'),
})
export type CustomerListQuery = z.infer<typeof customerListQuerySchema>

/**
 * `saleId` may be left out or null, so a payment need not name a sale. Each field is checked by
 * itself: that the sale belongs to the customer, or that the amount fits the balance, can't be
 * seen from the payload and is not settled by this schema.
 */
const recordCustomerPaymentInputSchema = z.object({
  customerId: recordIdSchema,
  saleId: recordIdSchema.nullish(),
  method: customerPaymentMethodSchema,
  amount: moneySchema,
  reference: optionalText(120),
})
export type RecordCustomerPaymentInput = z.infer<typeof recordCustomerPaymentInputSchema>

/**
 * The page fields lie beside `customerId` in one flat object, not in a nested one. They are the
 * request side of the paging whose answer is wrapped by `pageOf` below.
 */
const customerSalesHistoryQuerySchema = z.object({ customerId: recordIdSchema, ...pageFields })
export type CustomerSalesHistoryQuery = z.infer<typeof customerSalesHistoryQuerySchema>

/**
 * The optional details are nullable but not optional: a row without a phone must say `phone:
 * null`, and one that omits the key fails the check. Parsing drops keys that are not listed, so a
 * new column reaches the screens only once it is added here. `creditLimit` and `balance` are plain
 * numbers, without the rules that `moneySchema` puts on input.
 */
const safeCustomerSummarySchema = z.object({
  id: recordIdSchema,
  name: z.string(),
  phone: z.string().nullable(),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  street: z.string().nullable(),
  buildingNumber: z.string().nullable(),
  district: z.string().nullable(),
  city: z.string().nullable(),
  postalCode: z.string().nullable(),
  creditLimit: z.number(),
  balance: z.number(),
  isActive: z.boolean(),
  createdAt: isoDateTimeSchema,
})
export type SafeCustomerSummary = z.infer<typeof safeCustomerSummarySchema>

/**
 * Extends the summary, so a field added there is required in the detail too. `lastSaleAt` is null
 * where there is no sale to date, and `saleCount` must be a whole number.
 */
const customerDetailSummarySchema = safeCustomerSummarySchema.extend({
  saleCount: z.int(),
  lastSaleAt: isoDateTimeSchema.nullable(),
})
export type CustomerDetailSummary = z.infer<typeof customerDetailSummarySchema>

/**
 * `invoiceNumber` and `completedAt` can be null, so a screen that sorts or prints by them needs a
 * fallback; `id` is the field that is always there to identify the row.
 */
const customerSaleHistoryItemSchema = z.object({
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  saleType: saleTypeSchema,
  total: z.number(),
  amountPaid: z.number(),
  balanceDue: z.number(),
  completedAt: isoDateTimeSchema.nullable(),
})
export type CustomerSaleHistoryItem = z.infer<typeof customerSaleHistoryItemSchema>

const customerSalesHistoryResultSchema = pageOf(customerSaleHistoryItemSchema)
export type CustomerSalesHistoryResult = z.infer<typeof customerSalesHistoryResultSchema>

/**
 * `id` is any string, not a `recordIdSchema` as in the other results, so it should not be passed
 * on as a record id without a check. `kind` tells which sort of document a line stands for; the
 * remaining fields come from the shared `statementLine`, where a change touches every statement
 * that spreads it.
 */
const customerStatementEntrySchema = z.object({
  id: z.string(),
  kind: z.enum(['sale', 'return', 'debit', 'payment']),
  ...statementLine,
})

/**
 * Carries the full customer summary, so one answer is enough to head the statement as well as fill
 * its lines and totals.
 */
const customerStatementSummarySchema = z.object({
  customer: safeCustomerSummarySchema,
  entries: z.array(customerStatementEntrySchema),
  ...statementTotals,
})
export type CustomerStatementSummary = z.infer<typeof customerStatementSummarySchema>

/**
 * Figures over all customers, not one: the counts must be whole, while the outstanding total may
 * have a fraction.
 */
export const customerReportSummarySchema = z.object({
  customerCount: z.int(),
  activeCount: z.int(),
  totalOutstanding: z.number(),
  customersWithBalance: z.int(),
})
export type CustomerReportSummary = z.infer<typeof customerReportSummarySchema>

/**
 * Creating, changing and recording a payment take a request key, which gives their API members an
 * optional second argument. The channels for one customer that need nothing but an id take it
 * bare, not wrapped in an object, and leave its check to the service alone. List and get are
 * look-ups that a browser may send again by itself, so they must go on having no effect. The
 * report has no request, so its member takes no argument and its handler gets undefined.
 */
export const customersChannels = defineChannels({
  customersList: {
    channel: 'customers:list',
    api: 'customers.list',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    request: customerListQuerySchema,
    result: z.array(safeCustomerSummarySchema),
  },
  customersGet: {
    channel: 'customers:get',
    api: 'customers.get',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: customerDetailSummarySchema,
  },
  customersCreate: {
    channel: 'customers:create',
    api: 'customers.create',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: createCustomerInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersUpdate: {
    channel: 'customers:update',
    api: 'customers.update',
    does: 'writes',
    takesKey: true,
    browsers: 'signed in',
    request: updateCustomerInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersDisable: {
    channel: 'customers:disable',
    api: 'customers.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCustomerSummarySchema,
  },
  customersEnable: {
    channel: 'customers:enable',
    api: 'customers.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCustomerSummarySchema,
  },
  customersRecordPayment: {
    channel: 'customers:record-payment',
    api: 'customers.recordPayment',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: recordCustomerPaymentInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersSalesHistory: {
    channel: 'customers:sales-history',
    api: 'customers.salesHistory',
    does: 'reads',
    browsers: 'signed in',
    request: customerSalesHistoryQuerySchema,
    result: customerSalesHistoryResultSchema,
  },
  customersStatement: {
    channel: 'customers:statement',
    api: 'customers.statement',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: customerStatementSummarySchema,
  },
  customersReport: {
    channel: 'customers:report',
    api: 'customers.report',
    does: 'reads',
    browsers: 'signed in',
    result: customerReportSummarySchema,
  },
})
