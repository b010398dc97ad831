/*
 * Builds the HTML page that records a purchase or its return, for A4 or for a paper roll. The
 * input passes through one function that picks the wording, the paper and the stylesheet, then
 * places the logo, title, details, line table, totals and footer in reading order. Helpers return
 * pieces of content, and absent parts are left out as falsy values. Nothing is read or stored
 * here, so the same input in the same time zone gives the same page.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import type { DocumentInput } from '#common/documents/document-input.ts'
import { documentPage, ownDirection, run } from '#common/documents/document-page.ts'
import { type Content, html, joinPresent } from '#common/documents/html.ts'
import { paymentText } from '#common/documents/labels.ts'
import { footerOf, labelledRow, logoOf, recordName } from '#common/documents/sale-parts.ts'
import { type Wording, wordingFor } from '#common/documents/wording.ts'
import { formatMoney } from '#common/format-money.ts'
import { sumOf } from '#common/sum-of.ts'
import type { PurchaseLineSummary, SafePurchaseSummary } from '#contract/purchases.ts'
import { dayOf, purchaseDetails, row } from './purchase-details.ts'
import { A4_STYLE, rollStyle } from './purchase-document-style.ts'

export interface PurchaseDocumentInput
  extends Pick<DocumentInput, 'company' | 'format' | 'paperWidthMm' | 'direction'> {
  readonly purchase: SafePurchaseSummary
}

/**
 * Printed on every document in Arabic, whatever the direction of the page.
 */
const NO_SALES_INVOICE =
  'مستند مشتريات داخلي للمراجعة، يُحفظ معه أصل فاتورة المورد وإشعاراته. لا يمثل فاتورة مبيعات صادرة.'

const amount = (value: number) => run(formatMoney(value))

/** The columns that only A4 has room for. */
const PRICE_COLUMNS: readonly (readonly [string, (line: PurchaseLineSummary) => Content])[] = [
  ['سعر الوحدة', line => amount(line.unitPrice)],
  ['الخصم', line => amount(line.discount)],
  ['الضريبة %', line => run(`${line.taxRate}%`)],
  ['الضريبة', line => amount(line.tax)],
  ['قبل الضريبة', line => amount(line.lineTotal - line.tax)],
]

/** The shop's own record of a purchase or of its return, to be filed with the supplier's invoice. */
export function buildPurchaseReceiptHtml(input: PurchaseDocumentInput): string {
  // Callers that pass no direction, such as the printing service, get a right-to-left page.
  const { company, purchase, paperWidthMm, direction = 'rtl' } = input
  const isA4 = input.format === 'a4'
  const wording = wordingFor(direction)
  const title = wording.t(purchase.kind === 'return' ? 'purchaseReturn' : 'purchaseInvoice')
  // a return's notes are often its reason too, which has a row of its own
  const notes = purchase.notes !== purchase.returnReason && purchase.notes
  // The order here is the order on paper. Missing notes leave a falsy entry, which is skipped
  // below so that no empty block is printed.
  const footer = [ownDirection(NO_SALES_INVOICE), notes && ownDirection(notes), footerOf(company, wording)]
  // A purchase without an invoice number falls back to the document's title. The roll's height is
  // auto, so its length follows the content.
  return documentPage({
    direction,
    title: purchase.invoiceNumber || title,
    paper: isA4 ? { size: 'A4', marginMm: 12 } : { size: `${paperWidthMm}mm auto`, marginMm: 4 },
    style: isA4 ? A4_STYLE : rollStyle(paperWidthMm),
    content: html`${logoOf(company, 'pd-logo')}
<h1>${ownDirection(company.name)}</h1>
<div class="pd-title">${title}</div>
<div class="pd-details">${purchaseDetails(purchase, wording)}</div>
<div class="pd-rule"></div>
${linesTable(purchase.lines, isA4, wording)}
<div class="pd-totals">${totals(purchase, wording)}</div>
${footer.map(text => text && html`<div class="pd-footer pd-small">${text}</div>`)}`,
  })
}

/**
 * Headings and cells come from one list of label and cell pairs, so they can't drift apart. A roll
 * gets three columns and A4 eight. Item must stay first and quantity second, because the
 * stylesheets set widths and alignment by position.
 */
function linesTable(lines: readonly PurchaseLineSummary[], isA4: boolean, wording: Wording): Content {
  const { t } = wording
  const columns: typeof PRICE_COLUMNS = [
    [t('item'), line => item(line, isA4, wording)],
    [t('qty'), line => run(line.quantity)],
    ...(isA4 ? PRICE_COLUMNS : []),
    [t('total'), line => amount(line.lineTotal)],
  ]
  return html`<table>
<thead><tr>${columns.map(([label]) => html`<th>${label}</th>`)}</tr></thead>
<tbody>${lines.map(line => html`<tr>${columns.map(([, cell]) => html`<td>${cell(line)}</td>`)}</tr>\n`)}</tbody>
</table>`
}

/**
 * Stacks the product's name, its codes with the unit, and on A4 the batch with its expiry day. The
 * expiry depends on the batch number: a line that has a date but no batch prints neither.
 */
function item(line: PurchaseLineSummary, isA4: boolean, wording: Wording): Content {
  // Passes empty content through unwrapped, so a line without codes or unit leaves no blank row.
  const small = (text: Content): Content => text && html`<div class="pd-small">${text}</div>`
  return [
    ownDirection(line.productName),
    small(
      joinPresent(
        [...[line.productSku, line.productBarcode].map(ownDirection), recordName(line.unitName, wording)],
        ' ',
      ),
    ),
    isA4 &&
      line.batchNumber &&
      small(joinPresent([ownDirection(line.batchNumber), dayOf(line.expiresAt)], ' · ')),
  ]
}

/** What the supplier's account has settled; negative where the payments were more than the goods that were kept. */
const fromAccount = ({ amountPaid, payments }: SafePurchaseSummary): number =>
  fromCents(toCents(amountPaid) - sumOf(payments, payment => toCents(payment.amount)))

/**
 * The amounts are printed as stored; only the share settled through the supplier's account is
 * worked out here. It is computed in whole cents, so the comparison with zero is exact: 1,000.10
 * paid against payments of 900.00 leaves 10,010 cents, shown as 100.10, while equal sums show no
 * row.
 */
const totals = (purchase: SafePurchaseSummary, { t, isRtl }: Wording): Content => [
  row(t('subtotal'), amount(purchase.subtotal)),
  row(t('discount'), amount(purchase.discount)),
  row('التكاليف الإضافية قبل الضريبة', amount(purchase.additionalCost ?? 0)),
  row(t('tax'), amount(purchase.tax)),
  labelledRow('pd-row pd-total', t('total'), amount(purchase.total)),
  purchase.payments.map(payment => row(paymentText(payment.method, isRtl), amount(payment.amount))),
  fromAccount(purchase) !== 0 && row('من حساب المورد', amount(fromAccount(purchase))),
  row(t('paid'), amount(purchase.amountPaid)),
  row(t('balanceDue'), amount(purchase.balanceDue)),
]
