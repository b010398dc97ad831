// An invoice as a caller hands it in to be checked, signed or submitted. Amounts are riyals.
import { z } from 'zod'
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import { MAX_LINES_IN_SALE } from './sales.ts'

/**
 * Nothing is trimmed, so the text goes on exactly as the caller wrote it.
 */
const text = (longest: number) => z.string().min(1).max(longest)
/**
 * May be left out or be '', but not null.
 */
const optionalText = (longest: number) => z.string().max(longest).optional()
/**
 * Tests the form YYYY-MM-DD, not whether the calendar has that day.
 */
const day = z.string().regex(/^\d{4}-\d{2}-\d{2}$/)
/**
 * The VAT category codes: standard rate, zero rate, exempt and outside the scope of VAT.
 */
const vatCategory = z.enum(['S', 'Z', 'E', 'O'])
/**
 * Counted in whole percent: 15 means 15 %, not 0.15.
 */
const percent = z.number().min(0).max(100)

/**
 * Seller and buyer share this form. The country must have two characters and isn't upper-cased
 * here, unlike in a supplier's profile.
 */
const zatcaAddressSchema = z.object({
  street: text(200),
  additionalStreet: optionalText(200),
  buildingNumber: text(20),
  plotIdentification: optionalText(50),
  citySubdivision: optionalText(100),
  city: text(100),
  postalCode: text(20),
  countrySubentity: optionalText(100),
  country: z.string().length(2).default('SA'),
})

/**
 * The VAT number and the other identification are each optional, so a buyer without a VAT number
 * fits; name and address are required.
 */
const zatcaPartySchema = z.object({
  registrationName: text(300),
  vatNumber: z.string().regex(SAUDI_VAT_REGEX).optional(),
  identification: z.object({ schemeId: z.string().min(1), value: z.string().min(1) }).optional(),
  address: zatcaAddressSchema,
})

/**
 * Quantity, price and discount can't be negative. lineTotal and vatAmount are taken as the caller
 * computed them and aren't recalculated from the other fields.
 */
const zatcaLineSchema = z.object({
  id: z.string().min(1),
  name: text(300),
  quantity: z.number().min(0),
  unitCode: text(10).default('PCE'),
  unitPrice: z.number().min(0),
  lineTotal: z.number(),
  vatCategory,
  vatPercent: percent.default(15),
  vatAmount: z.number(),
  discount: z.number().min(0).optional(),
  discountReason: optionalText(200),
})

/**
 * The percentage has to be stated here, whereas a line without one gets 15.
 */
const allowanceSchema = z.object({
  amount: z.number().min(0),
  reason: z.string().min(1),
  vatCategory,
  vatPercent: percent,
})

/**
 * One total per VAT rate and category in use; the exemption fields are optional for every
 * category.
 */
const taxSubtotalSchema = z.object({
  taxableAmount: z.number(),
  taxAmount: z.number(),
  taxCategory: vatCategory,
  taxPercent: percent,
  exemptionReasonCode: z.string().optional(),
  exemptionReason: z.string().optional(),
})

/**
 * Each field is checked by itself, and the totals aren't added up. invoiceSubType is 01 or 02
 * followed by five flags of 0 or 1, so '0100000' passes and '0300000' doesn't. An invoice needs at
 * least one line and one tax subtotal, and both lists are capped by the line limit of a sale.
 */
export const zatcaInvoiceInputSchema = z.object({
  id: text(50),
  uuid: z.string().min(8).max(100),
  issueDate: day,
  issueTime: z.string().regex(/^\d{2}:\d{2}:\d{2}$/),
  invoiceTypeCode: z.enum(['388', '381', '383']),
  invoiceSubType: z.string().regex(/^0[12][01]{5}$/),
  documentCurrency: z.string().length(3).default('SAR'),
  taxCurrency: z.string().length(3).default('SAR'),
  taxExchangeRate: z.number().positive().optional(),
  billingReference: z.object({ invoiceId: z.string().min(1) }).optional(),
  creditDebitReason: optionalText(300),
  invoiceCounterValue: z.int().min(0).optional(),
  previousInvoiceHash: z.string().min(1).optional(),
  seller: zatcaPartySchema,
  buyer: zatcaPartySchema.optional(),
  actualDeliveryDate: day.optional(),
  latestDeliveryDate: day.optional(),
  paymentMeansCode: text(10).default('10'),
  allowances: z.array(allowanceSchema).max(MAX_LINES_IN_SALE).optional(),
  lineExtensionAmount: z.number(),
  taxExclusiveAmount: z.number(),
  taxInclusiveAmount: z.number(),
  payableAmount: z.number(),
  taxTotal: z.number(),
  allowanceTotalAmount: z.number().optional(),
  prepaidAmount: z.number().optional(),
  payableRoundingAmount: z.number().optional(),
  taxTotalInSAR: z.number().optional(),
  taxSubtotals: z.array(taxSubtotalSchema).min(1).max(MAX_LINES_IN_SALE),
  lines: z.array(zatcaLineSchema).min(1).max(MAX_LINES_IN_SALE),
  note: optionalText(1000),
})

export interface ZatcaSignedInvoice {
  readonly signedXml: string
  readonly invoiceHash: string
  readonly uuid: string
  readonly invoiceBase64: string
  readonly qrTlvBase64: string
  /**
   * Optional, unlike qrTlvBase64, so a reader must cope without it.
   */
  readonly qrDataUrl?: string
}

/** The invoice is signed and its counter spent, whether the gateway accepted it or not. */
export interface ZatcaSubmission {
  /**
   * Under the ZATCA rules standard invoices are cleared and simplified ones are reported.
   */
  readonly type: 'clearance' | 'reporting'
  readonly accepted: boolean
  /**
   * Required even when accepted is false, so the caller can still store what was signed.
   */
  readonly signedInvoice: ZatcaSignedInvoice
  /**
   * Typed unknown, so it has to be narrowed before a field is read.
   */
  readonly response?: unknown
  /**
   * Clearance returns the invoice as the authority stamped it; reporting has no such document.
   */
  readonly clearedXml?: string
  readonly error?: {
    readonly message: string
    /**
     * null when the error comes without an HTTP status.
     */
    readonly statusCode: number | null
    readonly zatcaErrors: unknown
  }
}

/**
 * The code may be null, so the message is the part to rely on for display.
 */
interface ValidationMessage {
  readonly code: string | null
  readonly message: string
}

/** The gateway's verdict on one document. */
export interface ZatcaValidationResults {
  readonly status: 'PASS' | 'WARNING' | 'ERROR'
  /**
   * The three lists are required, so they can be looped over without a check; one without messages
   * is empty.
   */
  readonly infoMessages: readonly ValidationMessage[]
  readonly warningMessages: readonly ValidationMessage[]
  readonly errorMessages: readonly ValidationMessage[]
}
