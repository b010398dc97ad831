/*
 * Holds the bilingual wording that documents share and turns stored codes into printed words.
 * Fixed labels are looked up by key in one table, and the key type is derived from that table, so
 * a new entry can be used at once and a misspelled key fails to compile. Order types and payment
 * methods come from stored data instead; their functions take a flag for right-to-left text and
 * return undefined for an absent value, which lets a caller drop the row or choose its own
 * fallback.
 */
import { type Direction, type Label, shellLabel } from '../label.ts'

/** The words of every sales and purchase document. */
export const receipts = {
  receipt: { en: 'Receipt', ar: 'إيصال' },
  invoice: { en: 'Invoice', ar: 'فاتورة' },
  date: { en: 'Date', ar: 'التاريخ' },
  cashier: { en: 'Cashier', ar: 'الكاشير' },
  customer: { en: 'Customer', ar: 'العميل' },
  item: { en: 'Item', ar: 'الصنف' },
  qty: { en: 'Qty', ar: 'الكمية' },
  amount: { en: 'Amount', ar: 'المبلغ' },
  subtotal: { en: 'Subtotal', ar: 'المجموع الفرعي' },
  discount: { en: 'Discount', ar: 'الخصم' },
  tax: { en: 'Tax', ar: 'الضريبة' },
  vat: { en: 'VAT', ar: 'ض.ق.م' },
  vatNumber: { en: 'VAT Number', ar: 'الرقم الضريبي' },
  crNumber: { en: 'Commercial Registration', ar: 'السجل التجاري' },
  postalCode: { en: 'Postal Code', ar: 'الرمز البريدي' },
  price: { en: 'Price', ar: 'السعر' },
  taxRate: { en: 'Tax %', ar: 'نسبة الضريبة' },
  total: { en: 'Total', ar: 'الإجمالي' },
  paid: { en: 'Paid', ar: 'المدفوع' },
  change: { en: 'Change', ar: 'الباقي' },
  payments: { en: 'Payments', ar: 'المدفوعات' },
  thankYou: { en: 'Thank you for shopping with us.', ar: 'شكراً لتسوقكم معنا.' },
  originalInvoice: { en: 'Original invoice', ar: 'الفاتورة الأصلية' },
  supplier: { en: 'Supplier', ar: 'المورد' },
  saleType: { en: 'Sale type', ar: 'نوع البيع' },
  notAvailable: { en: 'N/A', ar: '—' },
  purchaseReturn: { en: 'Purchase Return', ar: 'مرتجع مشتريات' },
  purchaseInvoice: { en: 'Purchase Invoice', ar: 'فاتورة مشتريات' },
  recordedBy: { en: 'Recorded by', ar: 'سجّله' },
  balanceDue: { en: 'Balance due', ar: 'المبلغ المتبقي' },
  invoiceNo: { en: 'Invoice No.', ar: 'رقم الفاتورة' },
  time: { en: 'Time', ar: 'الوقت' },
  branch: { en: 'Branch', ar: 'الفرع' },
  payment: { en: 'Payment', ar: 'الدفع' },
  items: { en: 'Items', ar: 'الأصناف' },
  sku: { en: 'SKU', ar: 'رمز الصنف' },
  unitPrice: { en: 'Unit Price', ar: 'سعر الوحدة' },
  taxableAmount: { en: 'Taxable Amount', ar: 'المبلغ الخاضع للضريبة' },
  totalIncludingVat: { en: 'Total Including VAT', ar: 'الإجمالي شامل الضريبة' },
  simplifiedTaxInvoice: { en: 'Simplified Tax Invoice', ar: 'فاتورة ضريبية مبسطة' },
  standardTaxInvoice: { en: 'Tax Invoice', ar: 'فاتورة ضريبية' },
  creditNote: { en: 'Credit Note', ar: 'إشعار دائن' },
  debitNote: { en: 'Debit Note', ar: 'إشعار مدين' },
  noteReason: { en: 'Reason', ar: 'السبب' },
  cashCustomer: { en: 'Cash Customer', ar: 'عميل نقدي' },
} as const satisfies Record<string, Label>

/**
 * Works because the table is checked with satisfies rather than annotated as a Record, which would
 * widen the keys to any string.
 */
export type ReceiptLabelKey = keyof typeof receipts

/**
 * The choice between the two languages is left to shellLabel.
 */
export const receiptLabel = (key: ReceiptLabelKey, direction: Direction): string =>
  shellLabel(receipts[key], direction)

/**
 * Null, undefined and an empty text give undefined. The codes are compared exactly as written, and
 * whatever is neither 'dine-in' nor 'takeaway' reads as delivery.
 */
export function orderTypeText(orderType: string | null | undefined, isRtl: boolean): string | undefined {
  if (!orderType) return undefined
  if (orderType === 'dine-in') return isRtl ? 'صالة' : 'Dine-in'
  if (orderType === 'takeaway') return isRtl ? 'سفري' : 'Takeaway'
  return isRtl ? 'توصيل' : 'Delivery'
}

/**
 * Ignores case, so 'CARD' and 'card' both print as "Card".
 */
export function paymentText(method: string | null | undefined, isRtl: boolean): string | undefined {
  if (!method) return undefined
  switch (method.toLowerCase()) {
    case 'cash':
      return isRtl ? 'نقدي' : 'Cash'
    case 'card':
      return isRtl ? 'شبكة' : 'Card'
    case 'credit':
      return isRtl ? 'آجل' : 'Credit'
    case 'transfer':
      return isRtl ? 'تحويل' : 'Transfer'
    default:
      // A method without a translation is still shown, in capitals and in either language:
      // 'paymentMethod' prints as "PAYMENTMETHOD".
      return method.toUpperCase()
  }
}
