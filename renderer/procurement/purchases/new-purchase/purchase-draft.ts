import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import type { SupplierPaymentInput } from '#contract/purchases.ts'
import { formatDecimalInputTrimmed, parseDecimalInput } from '#renderer/ui/decimal-text.ts'

export interface BoughtProduct
  extends Pick<
    SafeProductSummary,
    'id' | 'sku' | 'name' | 'nameAr' | 'taxRate' | 'taxCategory' | 'trackExpiry'
  > {
  /** Before VAT; 0 where none is known. */
  readonly offeredPrice: number
}

/** One product of the invoice. Numbers are kept as typed, or "12." would lose its point. */
export interface DraftLine {
  readonly product: BoughtProduct
  readonly quantity: string
  /** Before VAT; empty until it is known. */
  readonly unitPrice: string
  /** The recoverable share of the line's VAT, in percent; empty until it is chosen. */
  readonly recovery: string
  readonly producedAt: string
  readonly expiresAt: string
  readonly batchNumber: string
}

/** A supplier's invoice as typed so far. Dates are local days (`2026-12-31`), or empty. */
export interface PurchaseDraft {
  readonly supplierId: string
  readonly supplierInvoiceNumber: string
  readonly invoiceDate: string
  readonly receivedAt: string
  readonly dueAt: string
  readonly branchName: string
  readonly warehouseName: string
  readonly lines: readonly DraftLine[]
  readonly purchaseDiscount: string
  readonly additionalCost: string
  readonly additionalTax: string
  readonly additionalRecovery: string
  /** Those before the one in the payment fields. */
  readonly earlierPayments: readonly SupplierPaymentInput[]
  readonly paymentAmount: string
  readonly paymentMethod: SupplierPaymentInput['method']
  readonly notes: string
  readonly attachments: ProcurementAttachmentInput[]
}

/** The props of each part of the form. */
export interface DraftProps {
  readonly draft: PurchaseDraft
  readonly onChange: (edit: Partial<PurchaseDraft>) => void
}

export const emptyDraft = (today: string): PurchaseDraft => ({
  supplierId: '',
  supplierInvoiceNumber: '',
  invoiceDate: today,
  receivedAt: today,
  dueAt: '',
  branchName: '',
  warehouseName: '',
  lines: [],
  purchaseDiscount: '0',
  additionalCost: '0',
  additionalTax: '0',
  additionalRecovery: '',
  earlierPayments: [],
  paymentAmount: '0',
  paymentMethod: 'cash',
  notes: '',
  attachments: [],
})

/** The form for the next invoice, which is likely of the same days and place and paid the same way. */
export function nextDraft(recorded: PurchaseDraft): PurchaseDraft {
  const { invoiceDate, receivedAt, branchName, warehouseName, paymentMethod } = recorded
  return { ...emptyDraft(invoiceDate), receivedAt, branchName, warehouseName, paymentMethod }
}

/** An empty field and 0 count as 1. */
export const quantityOf = (line: DraftLine): number => parseDecimalInput(line.quantity) || 1

/** A typed percentage in basis points; undefined while none is typed. */
export const recoveryBpsOf = (percent: string): number | undefined =>
  /\d/.test(percent) ? Math.round(parseDecimalInput(percent) * 100) : undefined

export const withLineEdit = (lines: readonly DraftLine[], productId: string, edit: Partial<DraftLine>) =>
  lines.map(line => (line.product.id === productId ? { ...line, ...edit } : line))

/** A product has one line: adding it again raises its quantity by `more`. */
export function withProduct(lines: readonly DraftLine[], product: BoughtProduct, more = 1): DraftLine[] {
  const line = lines.find(line => line.product.id === product.id)
  if (line) return withLineEdit(lines, product.id, { product, quantity: String(quantityOf(line) + more) })
  const unitPrice = product.offeredPrice ? formatDecimalInputTrimmed(product.offeredPrice) : ''
  return [
    ...lines,
    { product, quantity: '1', unitPrice, recovery: '', producedAt: '', expiresAt: '', batchNumber: '' },
  ]
}

export function paymentsOf({ earlierPayments, paymentMethod, paymentAmount }: PurchaseDraft) {
  const amount = parseDecimalInput(paymentAmount)
  return [...earlierPayments, ...(amount > 0 ? [{ method: paymentMethod, amount }] : [])]
}
