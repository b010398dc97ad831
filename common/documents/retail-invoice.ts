/*
 * Builds the retail documents as one HTML string. The entry function first checks a standard
 * invoice's buyer, then hands a roll over to the receipt builder, and otherwise fills the A4 frame
 * from top to bottom with the blocks that the smaller functions return. These share one Wording,
 * which carries the direction, the translation function and the money format. A block with nothing
 * to say returns undefined or false, which the html template writes as nothing, and typed texts
 * are escaped by that same template.
 */
import { assertStandardIssuable } from '../buyer-vat.ts'
import type { DocumentCompany, DocumentInput, DocumentLine, DocumentSale } from './document-input.ts'
import { documentPage, ownDirection, run } from './document-page.ts'
import { type Content, html, joinPresent } from './html.ts'
import { paymentText } from './labels.ts'
import { RETAIL_INVOICE_STYLE } from './retail-invoice-style.ts'
import { buildRetailThermalReceipt } from './retail-receipt.ts'
import {
  buyerNumbersOf,
  contactOf,
  firmOf,
  footerOf,
  hasTender,
  labelledRow,
  logoOf,
  modifiersOf,
  namesOf,
  noteReferenceOf,
  numberLine,
  optionalRun,
  pageTitleOf,
  qrImageOf,
  recordName,
  saleTexts,
  sellerVatOf,
  sumsOf,
  taxCaptionOf,
  titleOf,
} from './sale-parts.ts'
import { settledAmounts } from './settled-amounts.ts'
import { DASH, documentTime, type Wording, wordingFor } from './wording.ts'

/**
 * Wording of the A4 layout alone. Some entries resemble shared labels but differ: the grid says
 * "IRN / Invoice No." from here, while the caption under the QR code uses the shared "Invoice
 * No.".
 */
const texts = {
  invoiceNo: { en: 'IRN / Invoice No.', ar: 'رقم الفاتورة' },
  item: { en: 'Item / Description', ar: 'الصنف / الوصف' },
  issuedAt: { en: 'Issue date & time', ar: 'تاريخ ووقت الإصدار' },
  address: { en: 'Address', ar: 'العنوان' },
  items: { en: 'Items', ar: 'البنود' },
  rate: { en: 'VAT %', ar: 'نسبة الضريبة' },
  taxable: { en: 'Taxable amount (excl. VAT)', ar: 'الإجمالي الخاضع للضريبة (غير شامل)' },
  vatAmount: { en: 'VAT amount', ar: 'إجمالي مبلغ الضريبة' },
  thanks: { en: 'Thank you for your business', ar: 'نشكركم على زيارتنا' },
}

/**
 * Every document of the retail layout, on a roll or on A4. The design panel's editor finds its fields by the
 * "rl-" classes and by the positions of the table's cells.
 */
export function buildRetailInvoice(input: DocumentInput): string {
  const { company, sale, returnPolicy } = input
  // Stands before the choice of format, so that a roll is refused as well. It throws when the
  // buyer's VAT number is missing or invalid, and nothing is built.
  if (sale.invoiceKind === 'standard') assertStandardIssuable(sale.customerVatNumber)
  if (input.format === 'thermal') return buildRetailThermalReceipt(input)

  const wording = wordingFor(input.direction)
  const { t } = wording
  // Undefined when there is neither an original invoice nor a reason to show, which drops the
  // whole reference band below.
  const reference = joinPresent(
    noteReferenceOf(sale).map(({ label, value }) => html`${t(label)}: ${value}`),
    ' · ',
  )
  return documentPage({
    direction: wording.direction,
    title: pageTitleOf(sale, wording),
    paper: { size: 'A4', marginMm: 12 },
    style: RETAIL_INVOICE_STYLE,
    content: html`<div class="rl-frame">
<div class="rl-band">
${seller(company, wording)}
<div class="rl-qr">${qrBlock(input, wording)}</div>
${sale.clearancePending && html`<div class="rl-pending">${t(saleTexts.awaitingClearance)}</div>`}
</div>
<div class="rl-banner">
<span class="rl-subtitle">${titleOf(sale).en.toUpperCase()}</span>
<span class="rl-divider"></span>
<span class="rl-title">${t(titleOf(sale))}</span>
</div>
${reference && html`<div class="rl-reference">${reference}</div>`}
<div class="rl-grid">${particulars(sale, wording)}</div>
${buyer(sale, wording)}
<div class="rl-section">${t(texts.items)}</div>
<div class="rl-items">${itemTable(sale, wording)}</div>
<div class="rl-totals">${totals(sale, wording)}</div>
${returnPolicy && html`<div class="rl-policy">${t(saleTexts.returnPolicy)}: ${ownDirection(returnPolicy)}</div>`}
<div class="rl-footer">${footerOf(company, wording) || t(texts.thanks)}</div>
</div>`,
  })
}

/**
 * The trade name gets its own grey line whenever a legal name exists, even if both are the same
 * text.
 */
function seller(company: DocumentCompany, { t }: Wording): Content {
  const contact = contactOf(company)
  return html`<div class="rl-head">
${logoOf(company, 'rl-logo')}
<div class="rl-firm">${firmOf(company)}</div>
${company.legalName && html`<div class="rl-grey">${ownDirection(company.name)}</div>`}
${numberLine('rl-tax', t('vatNumber'), sellerVatOf(company))}
${numberLine('rl-tax', t('crNumber'), company.crNumber)}
${numberLine('rl-tax', t('postalCode'), company.postalCode)}
${contact && html`<div class="rl-grey">${contact}</div>`}
</div>`
}

function qrBlock({ company, sale }: DocumentInput, { t }: Wording): Content {
  // Without a code the numbers under it are dropped too; the seller's block and the grid still
  // show them.
  if (!sale.qrDataUrl) return t(saleTexts.qrMissing)
  return [
    qrImageOf(sale),
    numberLine('rl-qr-line', t('vatNumber'), sellerVatOf(company)),
    numberLine('rl-qr-line', t('invoiceNo'), sale.invoiceNumber),
    numberLine('rl-qr-line', 'UUID', sale.uuid),
  ]
}

/**
 * A missing number or branch falls back to the translated "N/A", which in Arabic is a dash, but a
 * missing UUID is a dash in both languages.
 */
const particulars = (sale: DocumentSale, { t }: Wording): Content => [
  labelledRow('rl-cell', t(texts.invoiceNo), optionalRun(sale.invoiceNumber) || t('notAvailable')),
  labelledRow('rl-cell', 'UUID', optionalRun(sale.uuid) || DASH),
  labelledRow('rl-cell', t(texts.issuedAt), run(documentTime(sale.completedAt, 'second'))),
  labelledRow('rl-cell', t('branch'), recordName(sale.branchName, { t }) || t('notAvailable')),
]

/**
 * A standard invoice prints this block even without a name, and adds the buyer's numbers and
 * address. A simplified one shows the name alone, or nothing when there is none.
 */
function buyer(sale: DocumentSale, wording: Wording): Content {
  const { t } = wording
  const isStandard = sale.invoiceKind === 'standard'
  if (!isStandard && !sale.customerName) return undefined
  return html`<div class="rl-section">${t(isStandard ? saleTexts.buyerDetails : 'customer')}</div>
<div class="rl-buyer">
<div class="rl-cname">${ownDirection(sale.customerName) || t('notAvailable')}</div>
${isStandard && buyerNumbersOf(sale, wording, 'rl-kv')}
${isStandard && labelledRow('rl-kv', t(texts.address), ownDirection(sale.customerAddress))}
</div>`
}

function itemTable(sale: DocumentSale, wording: Wording): Content {
  const { t } = wording
  // These five heads follow item and SKU, and must keep the order of the cells in itemRow, since
  // both the reader and the design panel's editor go by position.
  const numberHeads = (['qty', saleTexts.unitPrice, 'discount', texts.rate, 'total'] as const).map(t)
  return html`<table class="rl-table">
<thead><tr><th>${t(texts.item)}</th><th>${t('sku')}</th>${numberHeads.map(head => html`<th class="rl-num">${head}</th>`)}</tr></thead>
<tbody>${sale.lines.map(line => itemRow(line, wording))}</tbody>
</table>`
}

function itemRow(line: DocumentLine, { money }: Wording): Content {
  // Brand, modifiers and barcode share one small line; absent ones leave no stray bullet, and with
  // none at all the line is omitted.
  const extras = joinPresent(
    [ownDirection(line.brandName), ...modifiersOf(line), optionalRun(line.barcode)],
    ' \u00a0•\u00a0 ',
  )
  // Basis points to percent with one decimal: 1500 gives "15.0%" and 550 "5.5%". Comparing with
  // undefined keeps a zero rate as "0.0%" instead of a dash.
  const rate = line.taxRateBps === undefined ? DASH : `${(line.taxRateBps / 100).toFixed(1)}%`
  return html`<tr>
<td class="rl-prod"><div class="rl-pname">${ownDirection(line.productName)}</div>${extras && html`<div class="rl-extras">${extras}</div>`}</td>
<td class="rl-sku">${run(line.productSku || DASH)}</td>
<td class="rl-num">${run(line.quantity)}</td>
<td class="rl-num">${run(money(line.unitPrice))}</td>
<td class="rl-num">${run(line.discount > 0 ? money(line.discount) : DASH)}</td>
<td class="rl-num">${run(rate)}</td>
<td class="rl-num rl-line-total">${run(money(line.lineTotal))}</td>
</tr>`
}

function totals(sale: DocumentSale, wording: Wording): Content {
  const { t, money, isRtl } = wording
  const row = (className: string, label: Content, value: Content) =>
    html`<div class="${className}"><span class="rl-tk">${label}</span><span class="rl-tv">${value}</span></div>`
  const method = paymentText(sale.paymentMethod, isRtl)
  // Separates what changed hands as money from what goes on or off the customer's account. The
  // first is renamed because money is already the formatter here.
  const { money: inMoney, account } = settledAmounts(sale)
  // Reads for example "Payment — Card / Paid / Change", with the sums in the same order beside it.
  // It is a plain string, so row escapes it, including a method printed as stored.
  const paidLabel = `${t('payment')}${method ? ` — ${method}` : ''} / ${namesOf(inMoney, wording)}`
  // The payment row needs an amount in money and either a tender or a named method. A return
  // wholly on account therefore shows just "Taken off the account". When an account row follows,
  // the payment row takes the same larger style, so that the two read as equal parts of the total.
  return [
    row('rl-sum', t(texts.taxable), run(money(sale.taxableAmount))),
    row('rl-sum', html`${taxCaptionOf(sale, wording)} — ${t(texts.vatAmount)}`, run(money(sale.tax))),
    row('rl-grand', t('totalIncludingVat'), run(money(sale.total))),
    inMoney.length > 0 &&
      (hasTender(sale) || method) &&
      row(account.length > 0 ? 'rl-sum' : 'rl-paid', paidLabel, sumsOf(inMoney, wording)),
    account.length > 0 && row('rl-sum', namesOf(account, wording), sumsOf(account, wording)),
  ]
}
