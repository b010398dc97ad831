/*
 * Collects the rules that an invoice breaks as messages, without stopping at the first. One array
 * is handed from check to check: header, amounts, seller, the rules for standard invoices and for
 * notes, then lines, subtotals, allowances, totals and currency. The helpers return nothing and
 * only append, so the order of the calls is the order of the messages.
 */
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import { requireFiniteAmount } from './amount-checks.ts'
import { type Invoice, type InvoiceParty, isCreditOrDebitNote, isStandardSubType } from './invoice.ts'
import { pushLineErrors } from './line-checks.ts'
import { pushAllowanceErrors, pushTaxSubtotalErrors, pushTotalsErrors } from './totals-checks.ts'

/**
 * Tests the shape alone, not the calendar. Without a `g` flag the pattern keeps no position
 * between calls, so it can be shared.
 */
const DATE = /^\d{4}-\d\d-\d\d$/
/**
 * The order here is also the order in which bad amounts are reported.
 */
const AMOUNTS = [
  'lineExtensionAmount',
  'taxExclusiveAmount',
  'taxInclusiveAmount',
  'payableAmount',
  'taxTotal',
  'allowanceTotalAmount',
  'prepaidAmount',
  'payableRoundingAmount',
  'taxTotalInSAR',
] as const

/** Every rule that the invoice breaks, in a fixed order; none when it may be signed. */
export function validateInvoice(invoice: Invoice): string[] {
  const errors: string[] = []
  pushHeaderErrors(invoice, errors)
  // An absent amount is passed over here, while a present one must be finite. Only the rounding
  // may fall below zero, for example −0.05 to bring 23.00 down to 22.95.
  for (const field of AMOUNTS)
    if (invoice[field] != null)
      requireFiniteAmount(invoice[field], field, errors, field === 'payableRoundingAmount' ? {} : { min: 0 })
  pushSellerErrors(invoice.seller, errors)
  if (isStandardSubType(invoice.invoiceSubType)) pushStandardErrors(invoice, errors)
  if (isCreditOrDebitNote(invoice.invoiceTypeCode)) {
    if (!invoice.billingReference)
      errors.push('Credit/debit notes require billingReference (original invoice)')
    if (!invoice.creditDebitReason) errors.push('Credit/debit notes require creditDebitReason (KSA-10)')
  }
  // A missing list and an empty one get the same single message.
  if (!invoice.lines?.length) errors.push('At least one invoice line is required')
  else for (const line of invoice.lines) pushLineErrors(line, errors)
  pushTaxSubtotalErrors(invoice.taxSubtotals, errors)
  pushAllowanceErrors(invoice.allowances, errors)
  pushTotalsErrors(invoice, errors)
  if (invoice.documentCurrency !== 'SAR') {
    if (invoice.taxCurrency !== 'SAR') errors.push('taxCurrency must be SAR (BR-KSA-EN16931-02)')
    // Compared with null so that a tax total of 0 counts as given.
    if (invoice.taxTotalInSAR == null)
      errors.push('taxTotalInSAR is required when documentCurrency is not SAR')
  }
  return errors
}

function pushHeaderErrors(invoice: Invoice, errors: string[]): void {
  const { invoiceSubType, invoiceCounterValue, previousInvoiceHash, invoiceTypeCode } = invoice
  if (!invoice.id) errors.push('Invoice ID is required')
  if (!invoice.uuid) errors.push('Invoice UUID is required')
  // `test` turns a missing value into the text "undefined", which fails the pattern, so absence
  // gives a message and not an exception.
  if (!DATE.test(invoice.issueDate)) errors.push('issueDate must be YYYY-MM-DD')
  if (!/^\d\d:\d\d:\d\d$/.test(invoice.issueTime)) errors.push('issueTime must be HH:mm:ss')
  // "0200000" passes; "0300000" fails at its second digit and "0200002" at its last flag.
  if (!/^0[12][01]{5}$/.test(invoiceSubType))
    errors.push(`invoiceSubType must match 0[12] + 5 flag digits (e.g. "0200000"), got "${invoiceSubType}"`)
  // `isInteger` is false for undefined, NaN and numeric strings too, so the comparison with 1 sees
  // only real integers.
  if (!Number.isInteger(invoiceCounterValue) || invoiceCounterValue < 1)
    errors.push('invoiceCounterValue (ICV) must be a positive integer')
  // Blanks alone count as no hash. Otherwise the untrimmed text is tested, so a space around a
  // hash is refused.
  if (previousInvoiceHash?.trim() && !/^[A-Za-z0-9+/]+={0,2}$/.test(previousInvoiceHash))
    errors.push('previousInvoiceHash (PIH) must be base64')
  if (invoiceTypeCode !== '388' && !isCreditOrDebitNote(invoiceTypeCode))
    errors.push(`invoiceTypeCode must be 388, 381 or 383, got "${invoiceTypeCode}"`)
  for (const field of ['documentCurrency', 'taxCurrency'] as const)
    if (!/^[A-Z]{3}$/.test(invoice[field]))
      errors.push(`${field} must be a 3-letter ISO code, got "${invoice[field]}"`)
}

function pushSellerErrors(seller: InvoiceParty | undefined, errors: string[]): void {
  if (!seller?.registrationName) errors.push('Seller registration name is required')
  // A missing number and a malformed one exclude each other, so at most one of the two messages
  // appears.
  if (!seller?.vatNumber) errors.push('Seller VAT number is required')
  else if (!SAUDI_VAT_REGEX.test(seller.vatNumber))
    errors.push('Seller VAT number must be 15 digits starting and ending with 3')
  const address = seller?.address
  // The checks below read fields of the address, so a missing one is reported once and ends the
  // function.
  if (!address) {
    errors.push('Seller address is required')
    return
  }
  if (!address.citySubdivision) errors.push('Seller district (citySubdivision) is required (BR-KSA-09)')
  if (!/^\d{4}$/.test(address.buildingNumber))
    errors.push('Seller building number must be 4 digits (BR-KSA-37)')
  if (!/^\d{5}$/.test(address.postalCode)) errors.push('Seller postal code must be 5 digits (BR-KSA-66)')
  if (!address.street) errors.push('Seller street is required')
  if (!address.city) errors.push('Seller city is required')
}

/**
 * Called only for the standard subtype. The buyer may be known by a VAT number or by another
 * identification, and the supply date is required, while the latest delivery date is checked only
 * when given.
 */
function pushStandardErrors(
  { buyer, actualDeliveryDate, latestDeliveryDate }: Invoice,
  errors: string[],
): void {
  if (!buyer) errors.push('Buyer is required for standard invoices')
  else if (!buyer.vatNumber && !buyer.identification)
    errors.push('Standard invoice buyer needs a VAT number or another identification')
  if (!actualDeliveryDate) errors.push('actualDeliveryDate is required for standard invoices (supply date)')
  else if (!DATE.test(actualDeliveryDate)) errors.push('actualDeliveryDate must be YYYY-MM-DD')
  if (latestDeliveryDate && !DATE.test(latestDeliveryDate))
    errors.push('latestDeliveryDate must be YYYY-MM-DD')
}
