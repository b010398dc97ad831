/*
 * Builds the VAT breakdown and the document's allowances, which share one form of tax category.
 * Lines and parties take the plainer VAT_SCHEME from here.
 */
import type { DocumentAllowance, TaxSubtotal, VATCategory } from '../invoice/invoice.ts'
import { element, leaf, type Markup, optionalLeaf, writeXml } from '../xml/write-xml.ts'
import { allowanceCharge, amount, percent } from './amount-xml.ts'
import { INDENT } from './names.ts'

/**
 * Has no scheme attributes, unlike the tax scheme inside taxCategory, so the two can't replace
 * each other without changing the document.
 */
export const VAT_SCHEME = element('cac:TaxScheme', [leaf('cbc:ID', 'VAT')])

/**
 * Two levels in, since a subtotal stands in the tax total, which stands in the root.
 */
export const buildTaxSubtotalXml = (subtotal: TaxSubtotal, currency: string): string =>
  writeXml(taxSubtotal(subtotal, currency), INDENT.repeat(2), INDENT)

/**
 * For category S the exemption fields are withheld, so a reason left on such a subtotal is not
 * written.
 */
export const taxSubtotal = (subtotal: TaxSubtotal, currency: string): Markup =>
  element('cac:TaxSubtotal', [
    amount('cbc:TaxableAmount', subtotal.taxableAmount, currency),
    amount('cbc:TaxAmount', subtotal.taxAmount, currency),
    taxCategory(subtotal.taxCategory, subtotal.taxPercent, subtotal.taxCategory === 'S' ? {} : subtotal),
  ])

/**
 * The empty exemption means that an allowance never states an exemption reason.
 */
export const documentAllowance = (allowance: DocumentAllowance, currency: string): Markup =>
  allowanceCharge(
    allowance.reason,
    allowance.amount,
    currency,
    taxCategory(allowance.vatCategory, allowance.vatPercent, {}),
  )

type Exemption = Pick<TaxSubtotal, 'exemptionReasonCode' | 'exemptionReason'>

const taxCategory = (category: VATCategory, rate: number, exemption: Exemption): Markup =>
  element('cac:TaxCategory', [
    leaf('cbc:ID', category, { schemeID: 'UN/ECE 5305', schemeAgencyID: '6' }),
    percent(rate),
    optionalLeaf('cbc:TaxExemptionReasonCode', exemption.exemptionReasonCode),
    optionalLeaf('cbc:TaxExemptionReason', exemption.exemptionReason),
    element('cac:TaxScheme', [leaf('cbc:ID', 'VAT', { schemeID: 'UN/ECE 5153', schemeAgencyID: '6' })]),
  ])
