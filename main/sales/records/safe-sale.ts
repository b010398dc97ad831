/*
 * Converts a stored document, with its lines, modifiers and payments, into the shape that the
 * screens get. Amounts in cents become riyals on the way, so 1999 turns into 19.99, and tax rates
 * are converted from basis points. Fields are picked one by one instead of spread, so a new column
 * stays out until it is added here. Of the customer only the id and the name pass, and a document
 * without a customer keeps null. The flag for cash outside the shifts is worked out from the
 * record: one cash payment among several is enough, but the sale must be completed, come from a
 * platform order and have no shift.
 */
import { fromBasisPoints, fromCents } from '#common/decimal.ts'
import type { SafeSaleSummary, SaleLineSummary } from '#contract/sale-record.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { SaleLine, SaleRecord } from './sale-record.ts'

/** A document as the screens receive it, with money in riyals. */
export const mapSafeSale = (sale: SaleRecord): WholeAnswer<SafeSaleSummary> => ({
  id: sale.id,
  invoiceNumber: sale.invoiceNumber,
  status: sale.status,
  kind: sale.kind,
  saleType: sale.saleType,
  cashier: sale.cashier,
  customer: sale.customer && { id: sale.customer.id, name: sale.customer.name },
  originalSaleId: sale.originalSaleId,
  returnReason: sale.returnReason,
  subtotal: fromCents(sale.subtotalCents),
  discount: fromCents(sale.discountCents),
  tax: fromCents(sale.taxCents),
  total: fromCents(sale.totalCents),
  amountPaid: fromCents(sale.amountPaidCents),
  change: fromCents(sale.changeCents),
  notes: sale.notes,
  suspendedLabel: sale.suspendedLabel,
  templateLayout: sale.templateLayout,
  invoiceKind: sale.invoiceKind,
  lines: sale.lines.map(mapLine),
  payments: sale.payments.map(({ id, method, amountCents, reference, createdAt }) => ({
    id,
    method,
    amount: fromCents(amountCents),
    reference,
    createdAt,
  })),
  createdAt: sale.createdAt,
  completedAt: sale.completedAt,
  isCashOutsideShifts: isCashOutsideShifts(sale),
})

/** The shift that took it had ended when the sale was recorded, or nobody can tell which it was. */
const isCashOutsideShifts = ({ status, platformOrderId, shiftId, payments }: SaleRecord): boolean =>
  status === 'completed' &&
  platformOrderId !== null &&
  shiftId === null &&
  payments.some(({ method }) => method === 'cash')

/**
 * The names, the price and the tax fields come from the line as it was stored, not from today's
 * product, so a later change to the catalog doesn't alter an old document on screen.
 */
const mapLine = (line: SaleLine): WholeAnswer<SaleLineSummary> => ({
  id: line.id,
  productId: line.productId,
  productSku: line.productSku,
  productName: line.productName,
  productNameAr: line.productNameAr,
  quantity: line.quantity,
  unitPrice: fromCents(line.unitPriceCents),
  discount: fromCents(line.discountCents),
  taxRate: fromBasisPoints(line.taxRateBps),
  taxCategory: line.taxCategory,
  taxExemptionCode: line.taxExemptionCode,
  tax: fromCents(line.taxCents),
  lineTotal: fromCents(line.lineTotalCents),
  modifiers: line.modifiers.map(mapModifier),
})

/**
 * Renames the stored snapshots to plain `name` and `nameAr`. The price is that of one unit of the
 * option and is not multiplied by the quantity here.
 */
const mapModifier = (
  option: SaleLine['modifiers'][number],
): WholeAnswer<SaleLineSummary['modifiers'][number]> => ({
  optionId: option.optionId,
  name: option.nameSnapshot,
  nameAr: option.nameSnapshotAr,
  quantity: option.quantity,
  unitPrice: fromCents(option.unitPriceCents),
})
