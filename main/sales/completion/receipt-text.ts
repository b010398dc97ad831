/*
 * Lays out a stored sale as rows of plain text and joins them with line breaks. Amounts stay whole
 * cents until the moment they are printed, and optional rows are spread in as empty lists when
 * they don't apply. Nothing is priced again here: apart from the split between paid and owed, the
 * figures come from the record.
 */
import { settlementCents } from '#common/settlement.ts'
import { pricesIncludeTax, type SaleLine, type SaleRecord } from '../records/sale-record.ts'

const RULE = '-'.repeat(32)
const DOUBLE_RULE = '='.repeat(32)
const GAP = ' '.repeat(18)
/**
 * Amounts start in column 24 after a label; padEnd doesn't cut, so a longer label would push its
 * amount to the right.
 */
const LABEL_WIDTH = 23

/** The plain-text receipt of a completed sale. */
export function formatReceiptText(sale: SaleRecord): string {
  const { receivedCents, onAccountCents } = settlementCents(sale.totalCents, sale.payments)
  return [
    sale.invoiceKind === 'standard'
      ? 'Tax Invoice / فاتورة ضريبية'
      : 'Simplified Tax Invoice / فاتورة ضريبية مبسطة',
    RULE,
    sale.invoiceNumber,
    localTime(new Date(sale.completedAt ?? sale.createdAt)),
    `Cashier: ${sale.cashier.displayName}`,
    ...(sale.customer ? [`Customer: ${sale.customer.name}`] : []),
    RULE,
    ...sale.lines.flatMap(rowsOfLine),
    RULE,
    ...rowsOfTotals(sale),
    DOUBLE_RULE,
    labelled('TOTAL', sale.totalCents),
    ...sale.payments.map(({ method, amountCents }) => `${method.toUpperCase()}${GAP}${money(amountCents)}`),
    labelled('Paid', receivedCents),
    ...(onAccountCents > 0 ? [labelled('On account', onAccountCents)] : []),
    labelled('Change', sale.changeCents),
    RULE,
    'Thank you / شكراً لزيارتكم',
  ].join('\n')
}

/**
 * The length limit counts the "+ " too: "+ XL" has 4 characters and is dropped, while "+ XL ×3"
 * has 7 and stays, so a quantity above one is not lost.
 */
const rowsOfLine = (line: SaleLine): string[] => [
  line.productName,
  `${line.quantity} × ${money(line.unitPriceCents)}${GAP}${amount(line.lineTotalCents)}`,
  ...line.modifiers
    .map(({ nameSnapshot, quantity }) => `  + ${nameSnapshot}${quantity > 1 ? ` ×${quantity}` : ''}`)
    // a size such as "L" gets no row of its own
    .filter(row => row.trim().length > 4),
]

/**
 * With prices that include VAT, the net amount is the total less the tax: 1305.50 - 170.29 =
 * 1135.21.
 */
function rowsOfTotals(sale: SaleRecord): string[] {
  const { subtotalCents, discountCents, taxCents, totalCents } = sale
  return [
    labelled('Subtotal', subtotalCents),
    ...(discountCents > 0 ? [labelled('Discount', discountCents)] : []),
    ...(pricesIncludeTax(sale)
      ? [labelled('Excl. VAT', totalCents - taxCents), labelled('VAT (included)', taxCents)]
      : [labelled('VAT', taxCents)]),
  ]
}

const amount = (cents: number): string => (cents / 100).toFixed(2)
const money = (cents: number): string => `${amount(cents)} SAR`
const labelled = (label: string, cents: number): string => label.padEnd(LABEL_WIDTH) + money(cents)

/**
 * Uses the time zone of the machine; getMonth counts from zero, hence the + 1.
 */
function localTime(time: Date): string {
  const two = (value: number) => String(value).padStart(2, '0')
  const day = `${two(time.getDate())}/${two(time.getMonth() + 1)}/${time.getFullYear()}`
  return `${day} ${two(time.getHours())}:${two(time.getMinutes())}`
}
