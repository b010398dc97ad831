/*
 * Turns a sale into a complete HTML page in the café layout, for a roll or for A4.
 * `buildCafeInvoice` picks the wording and the paper, then sets the blocks one below the other:
 * seller, title, particulars, buyer, items, totals, QR code and footer. Each block is a function
 * of the sale or the company and the wording, and shares no state with the others. The amounts are
 * printed as the sale holds them; nothing is priced again here.
 */
import { assertStandardIssuable } from '../buyer-vat.ts'
import { cafeInvoiceStyle } from './cafe-invoice-style.ts'
import type { DocumentCompany, DocumentInput, DocumentLine, DocumentSale } from './document-input.ts'
import { documentPage, ownDirection, run } from './document-page.ts'
import { type Content, html, joinPresent } from './html.ts'
import { orderTypeText } from './labels.ts'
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
  saleTexts,
  sellerVatOf,
  sumsOf,
  taxCaptionOf,
  titleOf,
} from './sale-parts.ts'
import { type SettledAmount, settledAmounts } from './settled-amounts.ts'
import { documentTime, type Wording, wordingFor } from './wording.ts'

/**
 * Wording that this layout adds to the shared `saleTexts`; `t` takes such a label as well as the
 * name of a common text.
 */
const texts = {
  table: { en: 'Table', ar: 'الطاولة' },
  orderType: { en: 'Order type', ar: 'نوع الطلب' },
  item: { en: 'Item', ar: 'المنتج' },
}

/**
 * Every document of the café layout: a roll, or the same sheet in colour on an A4 page. The design panel's editor
 * finds its fields by the "cf-" classes.
 */
export function buildCafeInvoice(input: DocumentInput): string {
  const { company, sale, paperWidthMm } = input
  // Comes before any markup, so a standard invoice without a valid VAT number of the buyer throws
  // and gives no page at all.
  if (sale.invoiceKind === 'standard') assertStandardIssuable(sale.customerVatNumber)

  const wording = wordingFor(input.direction)
  const { t } = wording
  const isRoll = input.format === 'thermal'
  // The roll's page has the full paper width and a height that follows the content, but the sheet
  // stops at 80 mm: on paper of 100 mm it is 80 mm wide and centred. A4 uses the same measure, so
  // its sheet looks like a receipt on a larger page.
  return documentPage({
    direction: wording.direction,
    title: pageTitleOf(sale, wording),
    paper: isRoll ? { size: `${paperWidthMm}mm auto`, marginMm: 3 } : { size: 'A4', marginMm: 10 },
    style: cafeInvoiceStyle(isRoll, Math.min(paperWidthMm, 80)),
    content: html`<div class="cf-sheet">
${seller(company, wording)}
<div class="cf-titles">
<div class="cf-title">${t(titleOf(sale))}</div>
<div class="cf-subtitle">${titleOf(sale).en.toUpperCase()}</div>
</div>
${particulars(sale, wording)}
${buyer(sale, wording)}
${itemTable(sale, wording)}
${totals(sale, wording)}
<div class="cf-qr">${qrImageOf(sale) || meta(t(saleTexts.qrMissing))}</div>
${sale.clearancePending && html`<div class="cf-meta cf-pending">${t(saleTexts.awaitingClearance)}</div>`}
<div class="cf-footer">${footerOf(company, wording) || t('thankYou')}</div>
</div>`,
  })
}

const row = (label: Content, value: Content) => labelledRow('cf-row', label, value)
/**
 * Empty text is handed back without a `div` around it, so it leaves no blank line.
 */
const meta = (text: Content): Content => text && html`<div class="cf-meta">${text}</div>`

/**
 * The company's `name` gets a line of its own just when there is a legal name as well.
 */
const seller = (company: DocumentCompany, { t }: Wording): Content => html`<div class="cf-center">
${logoOf(company, 'cf-logo')}
<div class="cf-firm">${firmOf(company)}</div>
${company.legalName && meta(ownDirection(company.name))}
${numberLine('cf-meta', t('vatNumber'), sellerVatOf(company))}
${numberLine('cf-meta', t('crNumber'), company.crNumber)}
${meta(contactOf(company))}
</div>`

/**
 * A note's references to its invoice go before its own number. Number and time share a row that
 * may wrap, since together they can be too long for a narrow roll.
 */
const particulars = (sale: DocumentSale, { t, isRtl }: Wording): Content => [
  noteReferenceOf(sale).map(({ label, value }) => row(t(label), value)),
  labelledRow(
    'cf-row cf-wrapping',
    run(`#${sale.invoiceNumber || t('notAvailable')}`),
    run(documentTime(sale.completedAt, 'minute')),
  ),
  row(t(texts.table), optionalRun(sale.tableNumber)),
  row(t(texts.orderType), orderTypeText(sale.orderType, isRtl)),
]

/**
 * A standard invoice always gets this block, with the buyer's numbers and address. A simplified
 * one gets it when a name or a phone number is known, and is otherwise left without.
 */
function buyer(sale: DocumentSale, wording: Wording): Content {
  const { t } = wording
  const isStandard = sale.invoiceKind === 'standard'
  if (!isStandard && !sale.customerName && !sale.customerPhone) return undefined
  // For a value that needs no label; an empty one is returned as it is, without a row.
  const alone = (value: Content) => value && html`<div class="cf-kv"><span>${value}</span></div>`
  // A missing name still fills its line: "not available" on a standard invoice, the cash customer
  // on a simplified one that has just a phone number.
  return html`${isStandard && html`<div class="cf-heading">${t(saleTexts.buyerDetails)}</div>`}
<div class="cf-buyer">
<div class="cf-bname">${ownDirection(sale.customerName) || t(isStandard ? 'notAvailable' : 'cashCustomer')}</div>
${isStandard && [buyerNumbersOf(sale, wording, 'cf-kv'), alone(ownDirection(sale.customerAddress))]}
${alone(optionalRun(sale.customerPhone))}
</div>`
}

function itemTable({ lines }: DocumentSale, wording: Wording): Content {
  // The order must match the cells of `itemRow` and the column widths in the stylesheet, which go
  // by position.
  const heads = ([texts.item, saleTexts.unitPrice, 'qty', 'total'] as const).map(wording.t)
  // from four digits on, the columns follow the numbers and the currency may go below its amount
  const hasLongNumbers = lines.some(line => Math.max(line.unitPrice, line.lineTotal, line.quantity) >= 1000)
  // One long number is enough to switch the whole table: a line total of 1000 sets the class,
  // 999.99 doesn't. The stylesheet's rules for fixed columns and unbroken amounts both skip a
  // table with this class.
  return html`<table class="cf-table${hasLongNumbers && ' cf-long-numbers'}">
<thead><tr>${heads.map(head => html`<th>${head}</th>`)}</tr></thead>
<tbody>${lines.map(line => itemRow(line, wording))}</tbody>
</table>`
}

/**
 * `lineTotal` is printed as stored, next to the price of one unit. The modifiers and the line's
 * discount go under the name as notes, which explains a total that isn't price times quantity.
 */
function itemRow(line: DocumentLine, { t, money }: Wording): Content {
  // An absent note, or `false` for a discount of 0, passes through the `map` without getting a
  // `div`.
  const notes = [
    joinPresent(modifiersOf(line), ' + '),
    line.discount > 0 && html`${t('discount')}: ${money(line.discount)}`,
  ].map(note => note && html`<div class="cf-note">${note}</div>`)
  return html`<tr>
<td class="cf-prod"><div class="cf-pname">${ownDirection(line.productName)}</div>${notes}</td>
<td class="cf-unit">${run(money(line.unitPrice))}</td>
<td class="cf-qty">${run(`×${line.quantity}`)}</td>
<td class="cf-total">${run(money(line.lineTotal))}</td>
</tr>`
}

/**
 * The sums before VAT stand in the open; VAT, the total and how it was settled stand in the box.
 */
function totals(sale: DocumentSale, wording: Wording): Content {
  const { t, money } = wording
  const amountRow = (label: Content, amount: number) => row(label, run(money(amount)))
  // Renamed because `money` is already the formatter from the wording.
  const { money: inMoney, account } = settledAmounts(sale)
  const settledRow = (amounts: readonly SettledAmount[]) =>
    labelledRow('cf-row cf-wrapping', namesOf(amounts, wording), sumsOf(amounts, wording))
  // The amounts paid in money are shown just when the sale has a tender, while those on account
  // don't depend on it. The total's row may wrap, as its larger type can leave too little room
  // beside the label.
  return html`<div class="cf-sums">
${amountRow(t('subtotal'), sale.subtotal)}
${amountRow(t('discount'), sale.discount)}
${amountRow(t('taxableAmount'), sale.taxableAmount)}
</div>
<div class="cf-box">
${amountRow(taxCaptionOf(sale, wording), sale.tax)}
${labelledRow('cf-row cf-wrapping cf-grand', t('totalIncludingVat'), run(money(sale.total)))}
${hasTender(sale) && settledRow(inMoney)}
${settledRow(account)}
</div>`
}
