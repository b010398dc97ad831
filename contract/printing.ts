/*
 * Defines what may be asked of printing and what it answers: the company profile, the print
 * settings, receipts on paper or as a preview, and PDF exports. Each request or result is a Zod
 * schema, and the TypeScript types are inferred from the schemas, so a rule is changed in one
 * place. The channel table at the end ties the schemas to channel names and API paths. Input
 * schemas carry the limits, while the summaries that go back mostly state only the kind of value.
 */
import { z } from 'zod'
import { recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { saleInvoiceListQuerySchema } from './sales.ts'
import { emailSchema, optionalText } from './shared-fields.ts'

export const receiptFormatSchema = z.enum(['thermal', 'a4'])
export type ReceiptFormat = z.infer<typeof receiptFormatSchema>
export const textDirectionSchema = z.enum(['ltr', 'rtl'])
/**
 * Whole numbers from 1 to 5, both included: 0, 6 and 1.5 are refused. Only the input is held to
 * this range; the results below take any whole number.
 */
export const copiesSchema = z.int(schemaText(formMessages.copies)).min(1).max(5)

/** Replaces the whole profile, but keeps the stored logo when it names none. */
export const updateCompanyProfileInputSchema = z.object({
  name: z.string(schemaText(formMessages.companyName)).trim().min(1).max(120),
  legalName: optionalText(160),
  address: optionalText(240),
  phone: optionalText(32),
  email: z.union([emailSchema, z.literal('')]).nullish(),
  taxId: optionalText(64),
  vatNumber: optionalText(32),
  crNumber: optionalText(32),
  postalCode: optionalText(16),
  footerText: optionalText(240),
  logoMimeType: optionalText(64),
  logoData: z.string().max(2_000_000).nullish(),
})
/**
 * For the logo data and the email, null and a missing key both pass and remain distinct in this
 * type. The code that stores the profile must therefore tell them apart, since a missing logo
 * means that the stored one is kept.
 */
export type UpdateCompanyProfileInput = z.infer<typeof updateCompanyProfileInputSchema>

/** Changes only the settings that it names; a printer that is null is chosen in the system's dialog. */
const updatePrintSettingsInputSchema = z.object({
  thermalPrinterName: optionalText(240),
  a4PrinterName: optionalText(240),
  defaultFormat: receiptFormatSchema.optional(),
  thermalPaperWidthMm: z.int(schemaText(formMessages.paperWidth)).min(58).max(80).optional(),
  autoPrintOnComplete: z.boolean().optional(),
  copies: copiesSchema.optional(),
})
/**
 * No setting has a default here, and none should get one: parsing would then fill in a setting
 * that the caller never named, and the stored value would be overwritten. Paper width is a whole
 * number of 58 to 80, so 57 and 72.5 are refused.
 */
export type UpdatePrintSettingsInput = z.infer<typeof updatePrintSettingsInputSchema>

const receiptPreviewInputSchema = z.object({
  saleId: recordIdSchema,
  format: receiptFormatSchema.optional(),
  direction: textDirectionSchema.optional(),
})
export type ReceiptPreviewInput = z.infer<typeof receiptPreviewInputSchema>

/**
 * The very same schema object as for the preview, so that whatever can be previewed can be
 * printed. A field added to the preview's input is accepted for printing too, unless the two are
 * first separated.
 */
const printReceiptInputSchema = receiptPreviewInputSchema
export type PrintReceiptInput = z.infer<typeof printReceiptInputSchema>

/**
 * An empty object satisfies this schema, which the test print channel relies on with its `absent:
 * {}`.
 */
const testPrintInputSchema = z.object({ format: receiptFormatSchema.optional() })
export type TestPrintInput = z.infer<typeof testPrintInputSchema>

/**
 * Takes no text direction, unlike the preview. A direction sent along is dropped by the parsing
 * without an error.
 */
const exportInvoicePdfInputSchema = z.object({
  saleId: recordIdSchema,
  format: receiptFormatSchema.optional(),
})
export type ExportInvoicePdfInput = z.infer<typeof exportInvoicePdfInputSchema>

/**
 * Takes finished HTML instead of a sale's id. The length counts characters of the string, not
 * bytes. The file name is trimmed before it is measured, so '   ' is refused as empty, while
 * leaving the name out is allowed.
 */
const exportPreviewPdfInputSchema = z.object({
  html: z.string().min(1).max(1_000_000),
  fileName: z.string().trim().min(1).max(120).optional(),
})
export type ExportPreviewPdfInput = z.infer<typeof exportPreviewPdfInputSchema>

const printerSummarySchema = z.object({
  name: z.string(),
  displayName: z.string(),
  isDefault: z.boolean(),
  status: z.number(),
})
export type PrinterSummary = z.infer<typeof printerSummarySchema>

/**
 * The logo itself is not sent back, only whether there is one and its type. The text fields are
 * nullable but not optional: a field without a value must be given as null, because a missing key
 * fails the schema.
 */
const companyProfileSummarySchema = z.object({
  name: z.string(),
  legalName: z.string().nullable(),
  address: z.string().nullable(),
  phone: z.string().nullable(),
  email: z.string().nullable(),
  taxId: z.string().nullable(),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  postalCode: z.string().nullable(),
  footerText: z.string().nullable(),
  hasLogo: z.boolean(),
  logoMimeType: z.string().nullable(),
})
export type CompanyProfileSummary = z.infer<typeof companyProfileSummarySchema>

/**
 * Unlike the input, this names all the settings, with null for a printer that is not set. The
 * format, width and copies can't be null, so they need a value even before anybody has chosen one.
 */
const printSettingsSummarySchema = z.object({
  thermalPrinterName: z.string().nullable(),
  a4PrinterName: z.string().nullable(),
  defaultFormat: receiptFormatSchema,
  thermalPaperWidthMm: z.int(),
  autoPrintOnComplete: z.boolean(),
  copies: z.int(),
})
export type PrintSettingsSummary = z.infer<typeof printSettingsSummarySchema>

const printingConfigSchema = z.object({
  company: companyProfileSummarySchema,
  settings: printSettingsSummarySchema,
})
export type PrintingConfig = z.infer<typeof printingConfigSchema>

/**
 * The format is required here though the request may leave it out, so the answer has to say which
 * one was used.
 */
const receiptPreviewResultSchema = z.object({
  html: z.string(),
  format: receiptFormatSchema,
  saleId: recordIdSchema,
})
export type ReceiptPreviewResult = z.infer<typeof receiptPreviewResultSchema>

/**
 * `ok` can only be true, so a failed print can't be described by this result and has to be
 * reported in another way. The printer's name may be null even on success.
 */
export const printReceiptResultSchema = z.object({
  ok: z.literal(true),
  printerName: z.string().nullable(),
  format: receiptFormatSchema,
  copies: z.int(),
})
export type PrintReceiptResult = z.infer<typeof printReceiptResultSchema>

/** No path: the user cancelled the save dialog. */
const exportInvoicePdfResultSchema = z.object({
  ok: z.literal(true),
  filePath: z.string().nullable(),
})
export type ExportInvoicePdfResult = z.infer<typeof exportInvoicePdfResultSchema>

/**
 * The entries marked closed to browsers are the ones that list printers, print or export a PDF;
 * the configuration, the profile, the settings and the preview are open to signed-in browsers. The
 * three PDF exports share one result, so a change to it reaches all of them. Exporting several
 * invoices takes the query of the sales invoice list, and a change to that query changes this
 * request too.
 */
export const printingChannels = defineChannels({
  printingListPrinters: {
    channel: 'printing:list-printers',
    api: 'printing.listPrinters',
    does: 'reads',
    browsers: 'closed',
    result: z.array(printerSummarySchema),
  },
  printingGetConfig: {
    channel: 'printing:get-config',
    api: 'printing.getConfig',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    result: printingConfigSchema,
  },
  printingUpdateCompany: {
    channel: 'printing:update-company',
    api: 'printing.updateCompany',
    does: 'writes',
    browsers: 'signed in',
    request: updateCompanyProfileInputSchema,
    result: companyProfileSummarySchema,
  },
  printingLacksVatNumber: {
    channel: 'printing:lacks-vat-number',
    api: 'printing.lacksVatNumber',
    does: 'reads',
    browsers: 'signed in',
    result: z.boolean(),
  },
  printingUpdateSettings: {
    channel: 'printing:update-settings',
    api: 'printing.updateSettings',
    does: 'writes',
    browsers: 'signed in',
    request: updatePrintSettingsInputSchema,
    result: printSettingsSummarySchema,
  },
  printingPreviewReceipt: {
    channel: 'printing:preview-receipt',
    api: 'printing.previewReceipt',
    does: 'reads',
    browsers: 'signed in',
    request: receiptPreviewInputSchema,
    result: receiptPreviewResultSchema,
  },
  printingPrintReceipt: {
    channel: 'printing:print-receipt',
    api: 'printing.printReceipt',
    does: 'writes',
    browsers: 'closed',
    request: printReceiptInputSchema,
    result: printReceiptResultSchema,
  },
  printingExportInvoicePdf: {
    channel: 'printing:export-invoice-pdf',
    api: 'printing.exportInvoicePdf',
    does: 'writes',
    browsers: 'closed',
    request: exportInvoicePdfInputSchema,
    result: exportInvoicePdfResultSchema,
  },
  printingExportInvoicesPdf: {
    channel: 'printing:export-invoices-pdf',
    api: 'printing.exportInvoicesPdf',
    does: 'writes',
    browsers: 'closed',
    request: saleInvoiceListQuerySchema,
    result: exportInvoicePdfResultSchema,
  },
  printingExportPreviewPdf: {
    channel: 'printing:export-preview-pdf',
    api: 'printing.exportPreviewPdf',
    does: 'writes',
    browsers: 'closed',
    request: exportPreviewPdfInputSchema,
    result: exportInvoicePdfResultSchema,
  },
  printingTestPrint: {
    channel: 'printing:test-print',
    api: 'printing.testPrint',
    does: 'writes',
    browsers: 'closed',
    request: testPrintInputSchema,
    absent: {},
    answer: 'ok',
  },
})
