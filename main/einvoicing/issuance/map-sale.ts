import { fromCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { Invoice, InvoiceParty } from '#main/einvoice/index.ts'
import { invoiceLine, netCentsOf, type SoldLine, taxSubtotals } from './invoice-lines.ts'
import { type Buyer, buyerParty } from './parties.ts'
import { xmlText } from './xml-text.ts'

/** Saudi Arabia has no daylight saving time. */
const SAUDI_OFFSET_MS = 3 * 60 * 60 * 1000

const TYPE_CODES = { sale: '388', return: '381', debit: '383' } as const

/** From the UN/ECE 4461 list. */
const PAYMENT_MEANS = new Map([
  ['cash', '10'],
  ['card', '48'],
  ['mada', '48'],
  ['visa', '48'],
  ['mastercard', '48'],
  ['credit', '30'],
])
const OTHER_PAYMENT_MEANS = '1'

interface Payment {
  readonly method: string
  readonly amountCents: number
}

/** A completed document, with its seller and its place in the device's chain. */
export interface SaleToMap {
  readonly invoiceNumber: string
  readonly kind: keyof typeof TYPE_CODES
  /** ISO text. */
  readonly completedAt: string
  readonly taxCents: number
  readonly totalCents: number
  /** Both in the order in which they were stored. */
  readonly lines: readonly SoldLine[]
  readonly payments?: readonly Payment[]
  readonly originalInvoiceNumber?: string | null
  readonly returnReason?: string | null
  readonly customer?: Buyer | null
  readonly seller: InvoiceParty
  readonly uuid: string
  readonly icv: number
  /** Empty for the device's first invoice. */
  readonly pih: string
}

/** Everything that the tax authority sees of a sale, a return or a debit note. */
export function mapSaleToInvoice(sale: SaleToMap, isSimplified: boolean): Invoice {
  const { issueDate, issueTime } = ksaIssueDateTime(new Date(sale.completedAt))
  // the sale's discount is already spread over its lines
  const netCents = sumOf(sale.lines, netCentsOf)
  return {
    id: xmlText(sale.invoiceNumber),
    uuid: sale.uuid,
    issueDate,
    issueTime,
    invoiceTypeCode: TYPE_CODES[sale.kind],
    invoiceSubType: isSimplified ? '0200000' : '0100000',
    documentCurrency: 'SAR',
    taxCurrency: 'SAR',
    invoiceCounterValue: sale.icv,
    previousInvoiceHash: sale.pih,
    ...(sale.kind !== 'sale' && noteFields(sale)),
    seller: sale.seller,
    ...(!isSimplified && sale.customer && { buyer: buyerParty(sale.customer) }),
    ...(!isSimplified && { actualDeliveryDate: issueDate }),
    paymentMeansCode: paymentMeansCodeFor(sale.payments),
    lineExtensionAmount: fromCents(netCents),
    taxExclusiveAmount: fromCents(netCents),
    taxInclusiveAmount: fromCents(netCents + sale.taxCents),
    payableAmount: fromCents(sale.totalCents),
    taxTotal: fromCents(sale.taxCents),
    taxSubtotals: taxSubtotals(sale.lines),
    lines: sale.lines.map(invoiceLine),
  }
}

function noteFields({ kind, invoiceNumber, originalInvoiceNumber, returnReason }: SaleToMap) {
  const reason = xmlText(returnReason)
  const isGiven = reason.trim() !== ''
  const usualReason = kind === 'debit' ? 'Price adjustment' : 'Return'
  return {
    billingReference: { invoiceId: xmlText(originalInvoiceNumber || invoiceNumber) },
    creditDebitReason: isGiven ? reason : usualReason,
    ...(isGiven && { note: reason }),
  }
}

/** The largest payment decides; of equal ones, the first. */
export function paymentMeansCodeFor(payments: readonly Payment[] = []): string {
  const [largest] = payments.toSorted((one, other) => other.amountCents - one.amountCents)
  return PAYMENT_MEANS.get(largest?.method.toLowerCase() ?? 'cash') ?? OTHER_PAYMENT_MEANS
}

export function ksaIssueDateTime(instant: Date): Pick<Invoice, 'issueDate' | 'issueTime'> {
  const saudi = new Date(instant.getTime() + SAUDI_OFFSET_MS).toISOString()
  return { issueDate: saudi.slice(0, 10), issueTime: saudi.slice(11, 19) }
}
