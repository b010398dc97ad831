/*
 * Declares what callers send and get back when they complete, suspend, list, export, cancel or
 * correct a sale. Zod schemas hold the runtime rules, and the exported types are mostly inferred
 * from them, so a rule and its type change together. Cart lines and payments nest inside the
 * request that completes a sale. The table at the end ties the schemas to channel names and API
 * paths. One sale summary schema serves the single sale, the invoice list, the cancellation, the
 * return and the debit note, so a change to it reaches all of these.
 */
import { z } from 'zod'
import type { Label } from '#common/label.ts'
import { isoDateTimeSchema, moneySchema, pageFields, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { countedPageOf, countSchema, searchTextSchema } from './list-fields.ts'
import { selectedModifierInputSchema } from './modifiers.ts'
import { exemptionCodeSchema, vatCategorySchema } from './products.ts'
import {
  createDebitNoteInputSchema,
  createSaleReturnInputSchema,
  quoteSaleReturnInputSchema,
  saleReturnQuoteSchema,
} from './sale-corrections.ts'
import { SALE_NOTES_MAX_LENGTH } from './sale-notes.ts'
import { partySchema, paymentMethodSchema, safeSaleSummarySchema, saleTypeSchema } from './sale-record.ts'
import { optionalText } from './shared-fields.ts'

/**
 * Counted after trimming, in UTF-16 units: 160 letters with a space at either end pass, while an
 * emoji outside the basic plane takes two of the 160.
 */
export const MANUAL_ADDITION_MAX_LENGTH = 160
/**
 * Holds for one line, not for the sale: 500 full lines could carry 5,000,000 units.
 */
export const MAX_UNITS_ON_LINE = 10_000
export const MAX_OPTIONS_ON_LINE = 20
export const MAX_LINES_IN_SALE = 500
export const MAX_TENDERS_IN_SALE = 10

/**
 * The trim runs before the pattern, so a line break at the end is dropped but one in the middle is
 * refused. The pattern works on single UTF-16 units, so an emoji passes as two surrogates. An
 * empty text passes too.
 */
export const manualAdditionSchema = z
  .string()
  .trim()
  .max(MANUAL_ADDITION_MAX_LENGTH)
  // every character but the control characters
  .regex(/^[ -~\u0080-\uffff]*$/)

export const cartLineInputSchema = z.object({
  productId: recordIdSchema,
  quantity: z.int().min(1).max(MAX_UNITS_ON_LINE),
  unitPrice: moneySchema,
  discount: moneySchema.default(0),
  modifiers: z.array(selectedModifierInputSchema).max(MAX_OPTIONS_ON_LINE).default([]),
  manualAddition: manualAdditionSchema.optional(),
  taxCategory: vatCategorySchema.optional(),
  taxExemptionCode: exemptionCodeSchema,
  /** The line of the ticket that this one continues. */
  ticketLineId: recordIdSchema.optional(),
})
/**
 * This is the type after parsing: `discount` and `modifiers` are present in it even when the
 * sender left them out, as 0 and an empty list.
 */
export type CartLineInput = z.infer<typeof cartLineInputSchema>

export const paymentInputSchema = z.object({
  method: paymentMethodSchema,
  amount: moneySchema,
  reference: optionalText(120),
})
export type PaymentInput = z.infer<typeof paymentInputSchema>

/**
 * Used only for the optional `kindOverride`, where leaving it out means that the request names no
 * kind.
 */
const invoiceKindSchema = z.enum(['simplified', 'standard'])
export type InvoiceKind = z.infer<typeof invoiceKindSchema>

/**
 * Both lists need at least one entry, so a request with an empty `payments` is refused whatever
 * the lines come to. The schema doesn't compare the payments with the total; code that relies on
 * their sum has to work it out. `saleId` and `customerId` may be absent or null, and a reader has
 * to treat both alike.
 */
export const completeSaleInputSchema = z.object({
  saleId: recordIdSchema.nullish(),
  saleType: saleTypeSchema,
  customerId: recordIdSchema.nullish(),
  lines: z.array(cartLineInputSchema).min(1).max(MAX_LINES_IN_SALE),
  saleDiscount: moneySchema.default(0),
  payments: z.array(paymentInputSchema).min(1).max(MAX_TENDERS_IN_SALE),
  notes: optionalText(SALE_NOTES_MAX_LENGTH),
  kindOverride: invoiceKindSchema.optional(),
})
export type CompleteSaleInput = z.infer<typeof completeSaleInputSchema>

const saleCompleteResultSchema = z.object({ sale: safeSaleSummarySchema, receiptText: z.string() })
export type SaleCompleteResult = z.infer<typeof saleCompleteResultSchema>

/**
 * `saleId` is nullable but not optional: a register that names no ticket has to send null, as
 * leaving the key out is refused.
 */
const holdTicketInputSchema = z.object({
  /** Made by each page anew. */
  register: z.uuid(),
  saleId: recordIdSchema.nullable(),
})
export type HoldTicketInput = z.infer<typeof holdTicketInputSchema>
/** `end` is why the ticket can no longer be sold. */
export type HeldTicket = { readonly end: Label | null }

/**
 * Carries `lineCount` in place of the lines, which keeps the list short. A ticket may have neither
 * label nor customer, so a screen needs something else to show for it.
 */
const suspendedSaleSummarySchema = z.object({
  id: recordIdSchema,
  label: z.string().nullable(),
  saleType: saleTypeSchema,
  customer: partySchema.nullable(),
  total: z.number(),
  lineCount: countSchema,
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
})
export type SuspendedSaleSummary = z.infer<typeof suspendedSaleSummarySchema>

// a calendar day or a moment; the invoice list reads it
const dateBoundSchema = z.string().trim().max(32).nullable().default(null)

/**
 * The list and the export share this query, so a new filter reaches both. Left-out filters become
 * an empty search, the kind `all` and null dates. The date bounds are only trimmed and limited to
 * 32 characters here: text that is no date passes, and the two aren't compared.
 */
export const saleInvoiceListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  kind: z.enum(['all', 'sale', 'return', 'debit']).default('all'),
  dateFrom: dateBoundSchema,
  dateTo: dateBoundSchema,
  ...pageFields,
})
export type SaleInvoiceListQuery = z.infer<typeof saleInvoiceListQuerySchema>

const saleInvoiceListResultSchema = countedPageOf(safeSaleSummarySchema)
export type SaleInvoiceListResult = z.infer<typeof saleInvoiceListResultSchema>

/** What became of a document's e-invoice. */
const eInvoiceStateSchema = z.object({
  saleId: recordIdSchema,
  status: z.string(),
  /** "388" invoice, "381" credit note, "383" debit note. */
  invoiceType: z.string(),
})
export type EInvoiceState = z.infer<typeof eInvoiceStateSchema>

/**
 * The file travels as base64 text inside the result, which makes it a third larger: 3,000 bytes
 * become 4,000 characters. Name, type and data must not be empty.
 */
const saleInvoiceExportResultSchema = z.object({
  fileName: z.string().min(1),
  mimeType: z.string().min(1),
  dataBase64: z.string().min(1),
  rowCount: countSchema,
})
export type SaleInvoiceExportResult = z.infer<typeof saleInvoiceExportResultSchema>

/**
 * The three entries that create a document, `salesComplete`, `salesCreateReturn` and
 * `salesCreateDebitNote`, set `takesKey`; `salesCancel` doesn't. Where the request is a bare
 * record id, the check is assigned to the service. The export is the one entry closed to browsers.
 * E-invoice states are asked for by at most 100 ids at once, so a longer list has to be split.
 */
export const salesChannels = defineChannels({
  salesGet: {
    channel: 'sales:get',
    api: 'sales.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSaleSummarySchema,
  },
  salesListSuspended: {
    channel: 'sales:list-suspended',
    api: 'sales.listSuspended',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(suspendedSaleSummarySchema),
  },
  salesListInvoices: {
    channel: 'sales:list-invoices',
    api: 'sales.listInvoices',
    does: 'reads',
    browsers: 'signed in',
    request: saleInvoiceListQuerySchema,
    result: saleInvoiceListResultSchema,
  },
  salesEInvoiceStates: {
    channel: 'sales:e-invoice-states',
    api: 'sales.eInvoiceStates',
    does: 'reads',
    browsers: 'signed in',
    request: z.array(recordIdSchema).max(100),
    result: z.array(eInvoiceStateSchema),
  },
  salesExportInvoices: {
    channel: 'sales:export-invoices',
    api: 'sales.exportInvoices',
    does: 'writes',
    browsers: 'closed',
    request: saleInvoiceListQuerySchema,
    result: saleInvoiceExportResultSchema,
  },
  salesComplete: {
    channel: 'sales:complete',
    api: 'sales.complete',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: completeSaleInputSchema,
    result: saleCompleteResultSchema,
  },
  salesCancel: {
    channel: 'sales:cancel',
    api: 'sales.cancel',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSaleSummarySchema,
  },
  salesQuoteReturn: {
    channel: 'sales:quote-return',
    api: 'sales.quoteReturn',
    does: 'reads',
    browsers: 'signed in',
    request: quoteSaleReturnInputSchema,
    result: saleReturnQuoteSchema,
  },
  /** A register says which ticket it has open. */
  salesHoldTicket: {
    channel: 'sales:hold-ticket',
    api: 'sales.holdTicket',
    // nothing that lasts: the hold has to be renewed
    does: 'reads',
    browsers: 'signed in',
    isQuiet: true,
    request: holdTicketInputSchema,
    result: typed<HeldTicket>(),
  },
  salesCreateReturn: {
    channel: 'sales:create-return',
    api: 'sales.createReturn',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: createSaleReturnInputSchema,
    result: safeSaleSummarySchema,
  },
  salesCreateDebitNote: {
    channel: 'sales:create-debit-note',
    api: 'sales.createDebitNote',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: createDebitNoteInputSchema,
    result: safeSaleSummarySchema,
  },
})
