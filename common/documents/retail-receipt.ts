/*
 * Lays out a retail sale as a thermal receipt and returns the whole page as text. The wording for
 * the input's direction is made once and handed to the section builders, which turn the company
 * and the sale into markup. Parts that a sale lacks come back as falsy values instead of empty
 * elements. The sections are then joined by dashed rules and wrapped in a page of the roll's
 * width. Amounts are printed as the sale holds them; no total is worked out here.
 */
import { formatMoney } from '../format-money.ts'
import type { DocumentCompany, DocumentInput, DocumentLine, DocumentSale } from './document-input.ts'
import { documentPage, ownDirection, run } from './document-page.ts'
import { type Content, html, joinPresent } from './html.ts'
import { paymentText, receipts } from './labels.ts'
import { retailReceiptStyle } from './retail-receipt-style.ts'
import {
  buyerNumbersOf,
  firmOf,
  footerOf,
  labelledRow,
  logoOf,
  modifiersOf,
  noteReferenceOf,
  numberLine,
  optionalRun,
  pageTitleOf,
  qrImageOf,
  recordName,
  saleTexts,
  sellerVatOf,
  titleOf,
} from './sale-parts.ts'
import { settledAmounts } from './settled-amounts.ts'
import { documentTime, type Wording, wordingFor } from './wording.ts'

const texts = {
  buyer: { en: 'Buyer', ar: 'المشتري' },
  lineVat: { en: 'VAT', ar: 'ض' },
  beforeVat: { en: 'Total excl. VAT', ar: 'الإجمالي قبل الضريبة' },
  vat: { en: 'VAT', ar: 'ضريبة القيمة المضافة' },
  thanks: { en: 'Thank you for your visit', ar: 'شكرًا لزيارتكم' },
}

/** Lines at this rate don't name it. */
const USUAL_RATE_BPS = 1500

/** The roll of a retail shop. Callers go through `buildRetailInvoice`, which checks the buyer first. */
export function buildRetailThermalReceipt(input: DocumentInput): string {
  const { company, sale, returnPolicy, paperWidthMm } = input
  const wording = wordingFor(input.direction)
  const { t } = wording
  // The order here is the order on paper.
  const sections = [
    seller(company, wording),
    html`<div class="rt-center rt-title">${t(titleOf(sale))}</div>
<div class="rt-center rt-small">${titleOf(sale).en}</div>`,
    particulars(sale, wording),
    buyer(sale, wording),
    html`<div>${sale.lines.map(line => item(line, wording))}</div>`,
    totals(sale, wording),
    qrBlock(sale, wording),
    returnPolicy && small(html`${t(saleTexts.returnPolicy)}: ${ownDirection(returnPolicy)}`),
    html`<div class="rt-center rt-bold">${footerOf(company, wording) || t(texts.thanks)}</div>`,
  ]
  // The height is "auto" because a roll is as long as its content. The page has no margin, as the
  // body's padding in the style sheet keeps the edge free.
  return documentPage({
    direction: wording.direction,
    title: pageTitleOf(sale, wording),
    paper: { size: `${paperWidthMm}mm auto`, marginMm: 0 },
    style: retailReceiptStyle(paperWidthMm),
    content: html`${joinPresent(sections, html`\n<div class="rt-rule"></div>\n`)}`,
  })
}

/**
 * Without a value there is no row, so callers pass optional values unchecked. A number goes
 * through amount first: a tax of 0 becomes the text 0.00 and keeps its row.
 */
const row = (label: Content, value: Content) => labelledRow('rt-row', label, value)
const small = (text: Content): Content => text && html`<div class="rt-small">${text}</div>`
const amount = (value: number) => run(formatMoney(value))

function seller(company: DocumentCompany, { t }: Wording): Content {
  // firmOf prints the legal name where there is one and the trade name otherwise, so a second line
  // is due only if both exist and differ.
  const hasOtherTradeName = Boolean(company.legalName) && company.legalName !== company.name
  return html`<div class="rt-center">
${logoOf(company, 'rt-logo')}
<div class="rt-firm">${firmOf(company)}</div>
${hasOtherTradeName && html`<div>${ownDirection(company.name)}</div>`}
${numberLine('rt-number', t('vatNumber'), sellerVatOf(company))}
${numberLine('rt-number', t('crNumber'), company.crNumber)}
${small(ownDirection(company.address))}
${small(optionalRun(company.phone))}
</div>`
}

/**
 * The invoice number's row stays even without a number, while branch and cashier may drop out. A
 * sale without a completion time shows the current one, and only credit and debit notes add
 * reference rows.
 */
const particulars = (sale: DocumentSale, { t }: Wording): Content => [
  row(t('invoiceNo'), optionalRun(sale.invoiceNumber) || t('notAvailable')),
  row(t('date'), run(documentTime(sale.completedAt, 'second'))),
  row(t('branch'), recordName(sale.branchName, { t })),
  row(t('cashier'), ownDirection(sale.cashierName)),
  noteReferenceOf(sale).map(({ label, value }) => row(t(label), value)),
]

function buyer(sale: DocumentSale, wording: Wording): Content {
  const { t } = wording
  const name = ownDirection(sale.customerName)
  // Any kind but a standard invoice needs no buyer: one row with the name, or nothing.
  if (sale.invoiceKind !== 'standard') return row(t('customer'), name)
  // A standard invoice keeps its buyer line even without a name. The VAT number goes to a run with
  // no test for its absence, so this part relies on the check made before the receipt is built.
  return [
    html`<div class="rt-bold">${t(texts.buyer)}: ${name || t('notAvailable')}</div>`,
    buyerNumbersOf(sale, wording, 'rt-row'),
    small(ownDirection(sale.customerAddress)),
  ]
}

function item(line: DocumentLine, { t }: Wording): Content {
  const { taxRateBps = USUAL_RATE_BPS } = line
  // Rates are in basis points: 500 adds "VAT 5%" and 0 adds "VAT 0%", while 1500 or a missing rate
  // adds nothing. Each addition is an inline block, so that a narrow roll moves it to the next
  // line as a unit.
  const calculation = [
    run(`${line.quantity} × ${formatMoney(line.unitPrice)}`),
    line.discount > 0 && html` <span class="rt-whole">(${t('discount')} ${amount(line.discount)})</span>`,
    taxRateBps !== USUAL_RATE_BPS &&
      html` <span class="rt-whole">${t(texts.lineVat)} ${run(`${Math.round(taxRateBps / 100)}%`)}</span>`,
  ]
  return html`<div class="rt-item">
<div class="rt-name">${ownDirection(line.productName)}</div>
${small(joinPresent([ownDirection(line.brandName), ...modifiersOf(line)], ' · '))}
${row(calculation, html`<b>${amount(line.lineTotal)}</b>`)}
</div>`
}

function totals(sale: DocumentSale, { t, money, isRtl }: Wording): Content {
  const { money: inMoney, account } = settledAmounts(sale)
  // Takes just the percentage out of the label, as this row has its own word for the tax: "VAT
  // 15%" gives "15%". Without a match the row shows the word alone.
  const rate = sale.taxRateLabel?.match(/\d+(?:\.\d+)?%/)?.[0]
  // Only the total carries the currency. A return with no money handed back has no payment row.
  // Amounts that aren't numbers are left out, and so is change of 0, but a paid amount of 0 is
  // shown. Change is recognised by object identity, so settledAmounts must pass on the very label
  // from receipts.
  return [
    sale.discount > 0 && row(t('discount'), amount(sale.discount)),
    row(t(texts.beforeVat), amount(sale.taxableAmount)),
    row(joinPresent([t(texts.vat), optionalRun(rate)], ' '), amount(sale.tax)),
    labelledRow('rt-row rt-grand', t('total'), run(money(sale.total))),
    inMoney.length > 0 && row(t('payment'), paymentText(sale.paymentMethod, isRtl)),
    [...inMoney, ...account].map(
      ({ label, amount: sum }) =>
        typeof sum === 'number' && (sum > 0 || label !== receipts.change) && row(t(label), amount(sum)),
    ),
  ]
}

/**
 * A missing code is replaced by a text, so its absence shows on paper.
 */
const qrBlock = (sale: DocumentSale, { t }: Wording): Content => html`<div class="rt-center rt-qr">
${qrImageOf(sale) || small(t(saleTexts.qrMissing))}
${sale.clearancePending && html`<div class="rt-small rt-bold">${t(saleTexts.awaitingClearance)}</div>`}
${sale.uuid && html`<div class="rt-uuid">${run(sale.uuid)}</div>`}
</div>`
