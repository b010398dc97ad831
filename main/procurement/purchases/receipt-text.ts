/*
 * Builds the receipt as lines of text joined by line breaks: heading, number, time, names, goods,
 * totals, then payments with what is paid and still due. Missing numbers and times have fallbacks.
 */
import { type ReceiptLabelKey, receiptLabel } from '#common/documents/labels.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'

const RULE = '-'.repeat(32)
const label = (key: ReceiptLabelKey): string => receiptLabel(key, 'ltr')
/**
 * The amount is in whole currency units, not cents, and isn't aligned in a column: ("Tea x3",
 * 34.5) gives "Tea x3 34.50".
 */
const row = (text: string, amount: number): string => `${text} ${amount.toFixed(2)}`

/** The plain-text receipt that a completed purchase is answered with. */
export const formatPurchaseReceiptText = (purchase: SafePurchaseSummary): string =>
  [
    label('purchaseInvoice').toUpperCase(),
    purchase.invoiceNumber ?? label('notAvailable'),
    purchase.completedAt ?? purchase.createdAt,
    `${label('supplier')}: ${purchase.supplier.name}`,
    `${label('recordedBy')}: ${purchase.actor.displayName}`,
    RULE,
    ...purchase.lines.map(line => row(`${line.productName} x${line.quantity}`, line.lineTotal)),
    RULE,
    ...(['subtotal', 'discount', 'tax', 'total'] as const).map(key => row(label(key), purchase[key])),
    ...purchase.payments.map(({ method, amount }) => row(method.toUpperCase(), amount)),
    row(label('paid'), purchase.amountPaid),
    row(label('balanceDue'), purchase.balanceDue),
  ].join('\n')
