/*
 * Builds the unsigned invoice in two steps: root assembles a tree of Markup from the invoice, with
 * parties, taxes and lines supplied by the sibling modules, and writeXml turns the tree into
 * indented text. Both steps run inside the callback given to resultOf, so a missing text or a
 * number that is not finite, found in either of them, becomes an XMLError. The QR reference gets
 * placeholder text here.
 */
import { XMLError } from '../errors.ts'
import { toFixedHalfUp } from '../invoice/format-decimal.ts'
import { type Invoice, isCreditOrDebitNote } from '../invoice/invoice.ts'
import { type Result, resultOf } from '../result.ts'
import { element, leaf, type Markup, optionalLeaf, writeXml } from '../xml/write-xml.ts'
import { amount } from './amount-xml.ts'
import { invoiceLine } from './line-xml.ts'
import { INDENT, QR_PLACEHOLDER, SIGNATURE_ID, SIGNATURE_METHOD, XML_NS_DECLARATIONS } from './names.ts'
import { accountingParty } from './party-xml.ts'
import { documentAllowance, taxSubtotal } from './tax-xml.ts'

/** The unsigned UBL 2.1 document. It checks no rule: `validateInvoice` comes first. */
export const buildInvoiceXml = (invoice: Invoice): Result<string, XMLError> =>
  resultOf(
    () => `<?xml version="1.0" encoding="UTF-8"?>\n${writeXml(root(invoice), '', INDENT)}`,
    reason => new XMLError(`Failed to build invoice XML: ${reason}`),
  )

/**
 * The order of the content is the order in the document, and UBL's schema fixes that sequence, so
 * new elements must go in at their proper place.
 */
function root(invoice: Invoice): Markup {
  const { billingReference, buyer, actualDeliveryDate, documentCurrency: currency } = invoice
  // Absent optional parts leave false, undefined or an empty string here, which writeXml skips. A
  // missing buyer still gives an empty customer element, and a latest delivery date is written
  // only beside an actual one. Of the two tax totals, the first is in the tax currency and has no
  // subtotals: with taxTotal 100 and taxTotalInSAR 375 it states 375, and the second states 100
  // with the breakdown.
  const content = [
    leaf('cbc:ProfileID', 'reporting:1.0'),
    leaf('cbc:ID', invoice.id),
    leaf('cbc:UUID', invoice.uuid),
    leaf('cbc:IssueDate', invoice.issueDate),
    leaf('cbc:IssueTime', invoice.issueTime),
    leaf('cbc:InvoiceTypeCode', invoice.invoiceTypeCode, { name: invoice.invoiceSubType }),
    optionalLeaf('cbc:Note', invoice.note, { languageID: 'ar' }),
    leaf('cbc:DocumentCurrencyCode', currency),
    leaf('cbc:TaxCurrencyCode', invoice.taxCurrency),
    billingReference &&
      element('cac:BillingReference', [
        element('cac:InvoiceDocumentReference', [leaf('cbc:ID', billingReference.invoiceId)]),
      ]),
    reference('ICV', leaf('cbc:UUID', toFixedHalfUp(invoice.invoiceCounterValue, 0))),
    reference('PIH', attachment(invoice.previousInvoiceHash)),
    reference('QR', attachment(QR_PLACEHOLDER)),
    element('cac:Signature', [leaf('cbc:ID', SIGNATURE_ID), leaf('cbc:SignatureMethod', SIGNATURE_METHOD)]),
    accountingParty(invoice.seller, 'Supplier'),
    buyer ? accountingParty(buyer, 'Customer') : element('cac:AccountingCustomerParty', []),
    actualDeliveryDate &&
      element('cac:Delivery', [
        leaf('cbc:ActualDeliveryDate', actualDeliveryDate),
        optionalLeaf('cbc:LatestDeliveryDate', invoice.latestDeliveryDate),
      ]),
    element('cac:PaymentMeans', [
      leaf('cbc:PaymentMeansCode', invoice.paymentMeansCode),
      isCreditOrDebitNote(invoice.invoiceTypeCode) &&
        optionalLeaf('cbc:InstructionNote', invoice.creditDebitReason),
    ]),
    ...(invoice.allowances ?? []).map(allowance => documentAllowance(allowance, currency)),
    element('cac:TaxTotal', [
      amount('cbc:TaxAmount', invoice.taxTotalInSAR ?? invoice.taxTotal, invoice.taxCurrency),
    ]),
    element('cac:TaxTotal', [
      amount('cbc:TaxAmount', invoice.taxTotal, currency),
      ...invoice.taxSubtotals.map(subtotal => taxSubtotal(subtotal, currency)),
    ]),
    monetaryTotal(invoice),
    ...invoice.lines.map(line => invoiceLine(line, currency)),
  ] as const
  // Made by hand because element takes attributes as a record, and these are already text. The
  // space separates them from the tag name, which writeXml puts directly before them.
  return { name: 'Invoice', attributes: ` ${XML_NS_DECLARATIONS}`, content }
}

const reference = (id: string, content: Markup): Markup =>
  element('cac:AdditionalDocumentReference', [leaf('cbc:ID', id), content])

const attachment = (text: string): Markup =>
  element('cac:Attachment', [leaf('cbc:EmbeddedDocumentBinaryObject', text, { mimeCode: 'text/plain' })])

/**
 * Apart from the allowance total, the sums are copied from the invoice and not recomputed, so they
 * have to agree with each other beforehand.
 */
function monetaryTotal(invoice: Invoice): Markup {
  const { payableRoundingAmount: rounding, documentCurrency: currency } = invoice
  // A stated total wins, even 0. Otherwise the allowances are added up: 10 and 2.5 give 12.5, and
  // none give 0.
  const allowanceTotal =
    invoice.allowanceTotalAmount ?? (invoice.allowances ?? []).reduce((sum, { amount }) => sum + amount, 0)
  // A rounding amount of 0 is written, and only null or undefined leaves it out; a missing prepaid
  // amount is written as 0.
  return element('cac:LegalMonetaryTotal', [
    amount('cbc:LineExtensionAmount', invoice.lineExtensionAmount, currency),
    amount('cbc:TaxExclusiveAmount', invoice.taxExclusiveAmount, currency),
    amount('cbc:TaxInclusiveAmount', invoice.taxInclusiveAmount, currency),
    amount('cbc:AllowanceTotalAmount', allowanceTotal, currency),
    amount('cbc:PrepaidAmount', invoice.prepaidAmount ?? 0, currency),
    rounding != null && amount('cbc:PayableRoundingAmount', rounding, currency),
    amount('cbc:PayableAmount', invoice.payableAmount, currency),
  ])
}
