/*
 * Provides a full purchase and a sparse return for the document tests. The return is spread from
 * the purchase and then overridden, so a change to the purchase also reaches the fields that the
 * return doesn't replace. The figures agree with each other, and the tests expect them literally,
 * so change both together.
 */
import type { PurchaseLineSummary, SafePurchaseSummary } from '#contract/purchases.ts'
import { supplierProfileSchema } from '#contract/suppliers.ts'

/**
 * The figures follow from each other: 240 at 5.00 less 40.00 is 1,160.00 before tax, 15% of that
 * is 174.00, and the total is 1,334.00. The expiry is the last millisecond of 19 March in Riyadh,
 * so reading it three hours further east would print the 20th.
 */
const MILK: PurchaseLineSummary = {
  ...{ id: 'line-1', productId: 'milk', productName: 'حليب كامل الدسم 1 لتر', productSku: 'MILK-1L' },
  ...{ productBarcode: '6281000000010', unitName: 'قطعة', batchNumber: 'L-2291' },
  ...{ expiresAt: '2026-03-19T20:59:59.999Z', quantity: 240, unitPrice: 5, discount: 40 },
  ...{ taxRate: 15, tax: 174, lineTotal: 1334 },
}
/**
 * An untaxed line without barcode, unit or batch number, which shows how absent parts are left
 * out: 12 at 6.25 is 75.00. Its expiry date stays unprinted because there is no batch.
 */
const CRACKERS: PurchaseLineSummary = {
  ...{
    id: 'line-2',
    productId: 'crackers',
    productName: '7 Grain Crackers (Family Pack)',
    productSku: 'CR-7',
  },
  ...{ expiresAt: '2026-09-30T20:59:59.999Z', quantity: 12, unitPrice: 6.25, discount: 0 },
  ...{ taxRate: 0, tax: 0, lineTotal: 75 },
}
/**
 * The name at the time of purchase. The purchase's live supplier gets another name, which shows
 * which of the two was printed.
 */
const dairy = { id: 'dairy', name: 'شركة ألبان الوادي الأخضر' }
/**
 * In UTC this is still 6 March, so a document that printed UTC days would be a day early.
 */
const completedAt = '2026-03-06T22:05:09.000Z'

/** A purchase with every field that its document shows, completed on 7 March at 01:05 in Riyadh. */
export const TEST_PURCHASE: SafePurchaseSummary = {
  ...{ id: 'purchase', invoiceNumber: 'PUR-000042', status: 'completed', kind: 'purchase' },
  ...{ originalPurchaseId: null, createdAt: completedAt, completedAt, accountingEntryNumber: 318 },
  supplier: { ...dairy, name: 'Renamed since' },
  supplierSnapshot: {
    ...{
      ...dairy,
      supplierNumber: 'SUP-4F2A91C0',
      phone: '+966 55 400 1122',
      email: 'orders@valley.example',
    },
    ...{ balance: 0, isActive: true, createdAt: completedAt },
    profile: supplierProfileSchema.parse({
      ...{ legalName: 'شركة ألبان الوادي الأخضر المحدودة', commercialRegistration: '1010456789' },
      ...{ vatNumber: '300456789100003', city: 'الرياض', street: 'طريق الخرج', buildingNumber: '3120' },
      ...{ postalCode: '14322', contactName: 'ماجد القحطاني', paymentTerms: 'تحويل خلال 30 يومًا' },
    }),
  },
  actor: { id: 'owner', displayName: 'سامي الحربي' },
  ...{ supplierInvoiceNumber: 'GV-20418', branchName: 'فرع العليا', warehouseName: 'المستودع المبرد' },
  ...{ invoiceDate: completedAt, receivedAt: completedAt, dueAt: '2026-04-05T22:05:09.000Z' },
  ...{
    subtotal: 1275,
    discount: 40,
    additionalCost: 80,
    tax: 186,
    total: 1501,
    amountPaid: 900,
    balanceDue: 601,
  },
  notes: 'التسليم صباحًا من الباب الخلفي',
  lines: [MILK, CRACKERS],
  payments: [
    { id: 'cash', method: 'cash', amount: 500, reference: null, createdAt: completedAt },
    { id: 'transfer', method: 'transfer', amount: 400, reference: 'TR-5520', createdAt: completedAt },
  ],
}

/** The return of its crackers, from before snapshots were kept, in a shop without books. */
export const TEST_RETURN: SafePurchaseSummary = {
  ...TEST_PURCHASE,
  ...{ invoiceNumber: 'PUR-RET-000043', kind: 'return', supplierSnapshot: null, accountingEntryNumber: null },
  ...{ supplierInvoiceNumber: null, receivedAt: null, dueAt: null, notes: null },
  ...{ returnReason: 'عبوات مكسورة', supplierCreditNoteNumber: 'CN-311', lines: [CRACKERS], payments: [] },
  ...{ subtotal: 75, discount: 0, additionalCost: 0, tax: 0, total: 75, amountPaid: 0, balanceDue: -75 },
}
