/*
 * Builds one invoice line as Markup for the whole document, or as text by itself. Both ways go
 * through invoiceLine, so they cannot drift apart.
 */
import { formatQuantity } from '../invoice/format-decimal.ts'
import type { InvoiceLine } from '../invoice/invoice.ts'
import { element, leaf, type Markup, writeXml } from '../xml/write-xml.ts'
import { allowanceCharge, amount, percent } from './amount-xml.ts'
import { INDENT } from './names.ts'
import { VAT_SCHEME } from './tax-xml.ts'

/**
 * Starts one level in, where the line stands inside the root element, so the text matches that
 * part of the full document.
 */
export const buildLineXml = (line: InvoiceLine, currency: string): string =>
  writeXml(invoiceLine(line, currency), INDENT, INDENT)

export function invoiceLine(line: InvoiceLine, currency: string): Markup {
  // A missing, zero or negative discount writes no allowance.
  const discount = line.discount ?? 0
  // The rounding amount is the line with its VAT: 100 and 15 give 115.
  return element('cac:InvoiceLine', [
    leaf('cbc:ID', line.id),
    leaf('cbc:InvoicedQuantity', formatQuantity(line.quantity), { unitCode: line.unitCode }),
    amount('cbc:LineExtensionAmount', line.lineTotal, currency),
    discount > 0 && allowanceCharge(line.discountReason ?? 'Discount', discount, currency),
    element('cac:TaxTotal', [
      amount('cbc:TaxAmount', line.vatAmount, currency),
      amount('cbc:RoundingAmount', line.lineTotal + line.vatAmount, currency),
    ]),
    element('cac:Item', [
      leaf('cbc:Name', line.name),
      element('cac:ClassifiedTaxCategory', [
        leaf('cbc:ID', line.vatCategory),
        percent(line.vatPercent),
        VAT_SCHEME,
      ]),
    ]),
    element('cac:Price', [amount('cbc:PriceAmount', line.unitPrice, currency)]),
  ])
}
