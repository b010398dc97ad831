/*
 * Lays down the columns of the report's tables, from whole documents down to single journal lines.
 * A column pairs an Arabic label with a function that reads one cell from one item, so nothing
 * here queries the database or keeps state. Amounts stay in cents until money converts them, and
 * signed first turns those of a return negative. The order within an array is the order of the
 * cells in a row, because ReportSection maps over the columns.
 */
import { fromBasisPoints } from '#common/decimal.ts'
import type { SupplierProfile } from '#contract/suppliers.ts'
import { localDayText } from '#main/runtime/index.ts'
import type { LedgerEntry, LedgerLine } from '../ledger.ts'
import { type PurchaseLine, recoverableTaxOf } from '../purchases/purchase-record.ts'
import type { SupplierPayment } from '../suppliers/supplier-payments.ts'
import { type Column, day, money, text } from './report-section.ts'
import {
  entryNumberOf,
  inventoryCostOf,
  type PaymentState,
  type ReportedDocument,
} from './reported-document.ts'

const NOT_POSTED = 'غير مرحل'
/**
 * The Record type demands a label for every state, so a new PaymentState fails to compile until it
 * has one here.
 */
const PAYMENT_STATES: Record<PaymentState, string> = {
  paid: 'مدفوع',
  partial: 'جزئي',
  unpaid: 'آجل',
  credit: 'رصيد لنا',
}

/**
 * It asks for no more than an invoice number, so the same column fits both whole documents and a
 * ReportedLine.
 */
const operation = text<Pick<ReportedDocument, 'invoiceNumber'>>('العملية', each => each.invoiceNumber)

/** An amount that a return shows as negative. */
const signed = <Item extends { sign: number }>(label: string, centsIn: (item: Item) => number) =>
  money<Item>(label, item => item.sign * centsIn(item))

/**
 * The two settlement amounts use money, not signed, because a settlement already carries its
 * direction. A return with a total of 11500 cents and tax of 1500 shows −100, −15 and −115, then 0
 * paid and −115 due; signed would flip that last amount to +115.
 */
export const DOCUMENT_COLUMNS: readonly Column<ReportedDocument>[] = [
  text('رقم العملية', each => each.invoiceNumber),
  text('النوع', each => (each.kind === 'return' ? 'مرتجع' : 'مشتريات')),
  day('تاريخ الفاتورة', each => each.invoiceDate ?? each.completedAt),
  text('رقم المورد الأصلي', each => each.supplierInvoiceNumber),
  text('المورد', each => each.supplierName),
  text('القيد', each => entryNumberOf(each, each.id) ?? NOT_POSTED),
  text('الفرع', each => each.branchName),
  text('المستودع', each => each.warehouseName),
  day('الاستحقاق', each => each.dueAt),
  text('السداد', each => PAYMENT_STATES[each.paymentState]),
  signed('قبل الضريبة', each => each.totalCents - each.taxCents),
  signed('الضريبة', each => each.taxCents),
  signed('الإجمالي', each => each.totalCents),
  money('المدفوع', each => each.settlement.paidCents),
  money('الرصيد بعد المرتجعات', each => each.settlement.dueCents),
]

export interface ReportedLine extends Pick<ReportedDocument, 'invoiceNumber' | 'sign'> {
  readonly line: PurchaseLine
  /**
   * Null where the value is unknown; money then leaves the cell empty instead of printing a zero.
   */
  readonly bookValueCents: number | null
}

/**
 * Quantity and line amounts follow the sign, while the unit price is left as it is: 3 returned at
 * 1000 cents show −3, 10 and, without discount or tax, −30. The book value is printed unsigned
 * too, just as ReportSummary adds it.
 */
export const LINE_COLUMNS: readonly Column<ReportedLine>[] = [
  operation,
  text('SKU', ({ line }) => line.productSku),
  text('الباركود', ({ line }) => line.productBarcode),
  text('الصنف', ({ line }) => line.productName),
  text('الوحدة', ({ line }) => line.unitName),
  text('الكمية الموقعة', ({ line, sign }) => sign * line.quantity),
  money('سعر الوحدة', ({ line }) => line.unitPriceCents),
  signed('الخصم', ({ line }) => line.discountCents),
  text('الضريبة %', ({ line }) => fromBasisPoints(line.taxRateBps)),
  signed('قبل الضريبة', ({ line }) => line.lineTotalCents - line.taxCents),
  signed('الضريبة', ({ line }) => line.taxCents),
  signed('القابل للاسترداد', ({ line }) => recoverableTaxOf(line)),
  signed('الإجمالي', ({ line }) => line.lineTotalCents),
  signed('تكلفة الاقتناء', ({ line }) => inventoryCostOf(line)),
  money('القيمة الدفترية لحركة المخزون', each => each.bookValueCents),
  text('التشغيلة', ({ line }) => line.batchNumber),
  day('الإنتاج', ({ line }) => line.producedAt),
  day('الانتهاء', ({ line }) => line.expiresAt),
]

/**
 * A document without a snapshot or profile yields undefined here, which text makes an empty cell.
 * The current profile does not stand in for it, although supplierName does fall back to the
 * current supplier.
 */
const ofProfile = (label: string, field: keyof SupplierProfile) =>
  text<ReportedDocument>(label, ({ snapshot }) => snapshot?.profile?.[field])

/** The supplier as it stood when the document was completed. */
export const SUPPLIER_COLUMNS: readonly Column<ReportedDocument>[] = [
  operation,
  text('رقم المورد', ({ snapshot }) => snapshot?.supplierNumber),
  text('الاسم التجاري', each => each.supplierName),
  ofProfile('الاسم القانوني', 'legalName'),
  ofProfile('النوع', 'entityType'),
  ofProfile('السجل التجاري', 'commercialRegistration'),
  ofProfile('التسجيل الضريبي', 'vatStatus'),
  ofProfile('الرقم الضريبي', 'vatNumber'),
  ofProfile('الدولة', 'country'),
  ofProfile('المدينة', 'city'),
  ofProfile('الحي', 'district'),
  ofProfile('الشارع', 'street'),
  ofProfile('المبنى', 'buildingNumber'),
  ofProfile('البريد', 'postalCode'),
  ofProfile('الإضافي', 'additionalNumber'),
  ofProfile('المسؤول', 'contactName'),
  text('الجوال', ({ snapshot }) => snapshot?.phone),
  ofProfile('الهاتف', 'telephone'),
  text('البريد الإلكتروني', ({ snapshot }) => snapshot?.email),
  ofProfile('شروط الدفع', 'paymentTerms'),
  ofProfile('الأيام', 'dueDays'),
  ofProfile('حد الائتمان', 'creditLimit'),
  text('مصدر البيانات', ({ snapshot }) => (snapshot ? 'نسخة وقت الاعتماد' : 'قديم — لا توجد نسخة تاريخية')),
]

export interface ReportedPayment extends SupplierPayment {
  /**
   * Null makes the column show the purchase's id in its place.
   */
  readonly invoiceNumber: string | null
  /**
   * Undefined where the payment has no journal entry; the column then shows NOT_POSTED.
   */
  readonly entryNumber: number | undefined
}

/**
 * The date is built through text because day would drop the time: slice(0, 5) keeps 14:05 of a
 * time string that starts with 14:05:09.
 */
export const PAYMENT_COLUMNS: readonly Column<ReportedPayment>[] = [
  text('رقم السداد', each => each.id),
  text('الفاتورة', each => each.invoiceNumber ?? each.purchaseId),
  text(
    'التاريخ',
    ({ createdAt }) => `${localDayText(createdAt)} ${new Date(createdAt).toTimeString().slice(0, 5)}`,
  ),
  text('الطريقة', each => each.method),
  money('المبلغ', each => each.amountCents),
  text('المرجع', each => each.reference),
  text('القيد', each => each.entryNumber ?? NOT_POSTED),
]

export const RETURN_COLUMNS: readonly Column<ReportedDocument>[] = [
  text('المرتجع', each => each.invoiceNumber),
  text('الفاتورة الأصلية', each => each.originalPurchase?.invoiceNumber ?? each.originalPurchaseId),
  text('السبب', each => each.returnReason),
  text('إشعار المورد', each => each.supplierCreditNoteNumber),
  signed('المبلغ (تخفيض)', each => each.totalCents),
  text('القيد', each => entryNumberOf(each, each.id)),
]

/**
 * The part that cannot be recovered is the document's tax less its recoverable tax: 1500 less 1000
 * leaves 500. A single line with null as its recoverable tax marks the whole document for
 * checking, whereas a recorded 0 does not.
 */
export const TAX_COLUMNS: readonly Column<ReportedDocument>[] = [
  operation,
  signed('الضريبة', each => each.taxCents),
  signed('القابل للاسترداد', each => each.recoverableTaxCents),
  signed('غير القابل للاسترداد', each => each.taxCents - each.recoverableTaxCents),
  signed('تكاليف إضافية', each => each.additionalCostCents),
  signed('ضريبتها', each => each.additionalTaxCents),
  text('التحقق', ({ lines }) =>
    lines.some(line => line.recoverableTaxCents === null) ? 'أهلية قديمة — تحتاج مراجعة' : 'أهلية محددة',
  ),
]

/**
 * An entry's number, date and source repeat on each of its lines.
 */
export const JOURNAL_COLUMNS: readonly Column<{ entry: LedgerEntry; line: LedgerLine }>[] = [
  text('القيد', ({ entry }) => entry.number),
  day('التاريخ', ({ entry }) => entry.date),
  text('نوع المصدر', ({ entry }) => entry.sourceType),
  text('المصدر', ({ entry }) => entry.sourceId),
  text('الحساب', ({ line }) => line.accountCode),
  text('الاسم', ({ line }) => line.accountNameAr),
  money('مدين', ({ line }) => line.debitCents),
  money('دائن', ({ line }) => line.creditCents),
]
