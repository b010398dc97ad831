/*
 * Supplies a fixed seller unit and builds invoices whose totals follow from the number of lines.
 * Each line is 2 pieces at 10, so 20 plus 3 of VAT; three lines give 60 before tax, 9 of VAT and
 * 69 to pay. Changes are spread last and replace whole fields without recalculating others, so a
 * test that gives its own lines must give matching totals too. Passing STANDARD as the changes
 * swaps the subtype and adds a buyer and a delivery date.
 */
import { randomUUID } from 'node:crypto'
import type { EGSUnitInfo, Invoice } from '#main/einvoice/index.ts'

/**
 * The seller of testInvoice takes its name and VAT number from here, so both change together.
 */
export const TEST_UNIT: EGSUnitInfo = {
  uuid: '6f4d20e0-6bfe-4a80-9389-7dabe6620f12',
  branchName: 'فرع الرياض',
  branchIndustry: 'Retail',
  location: 'RRRD2929',
  commonName: 'Till 1',
  organizationName: 'مقهى النخيل',
  countryCode: 'SA',
  vatNumber: '310122393500003',
  invoiceType: '1100',
}

/**
 * Buyer and seller share this one object, so changing it in place would alter both.
 */
const address = {
  street: 'طريق الملك فهد',
  buildingNumber: '2322',
  citySubdivision: 'العليا',
  city: 'الرياض',
  postalCode: '12211',
  country: 'SA',
}

/** What makes a test invoice a standard one. */
export const STANDARD: Partial<Invoice> = {
  invoiceSubType: '0100000',
  buyer: { registrationName: 'شركة الأفق', vatNumber: '300000000000003', address },
  actualDeliveryDate: '2027-03-01',
}

/** A valid simplified invoice of the test unit, each line 20 riyals plus 3 of VAT, without counter or previous hash. */
export const testInvoice = (changes: Partial<Invoice> = {}, lines = 1): Invoice => ({
  id: 'INV-000001',
  uuid: randomUUID(),
  issueDate: '2027-03-01',
  issueTime: '14:05:00',
  invoiceTypeCode: '388',
  invoiceSubType: '0200000',
  documentCurrency: 'SAR',
  taxCurrency: 'SAR',
  invoiceCounterValue: 0,
  previousInvoiceHash: '',
  seller: { registrationName: TEST_UNIT.organizationName, vatNumber: TEST_UNIT.vatNumber, address },
  paymentMeansCode: '10',
  lineExtensionAmount: 20 * lines,
  taxExclusiveAmount: 20 * lines,
  taxInclusiveAmount: 23 * lines,
  payableAmount: 23 * lines,
  taxTotal: 3 * lines,
  taxSubtotals: [{ taxableAmount: 20 * lines, taxAmount: 3 * lines, taxCategory: 'S', taxPercent: 15 }],
  lines: Array.from({ length: lines }, (_, index) => ({
    id: String(index + 1),
    name: `قهوة عربية ${index + 1}`,
    quantity: 2,
    unitCode: 'PCE',
    unitPrice: 10,
    lineTotal: 20,
    vatCategory: 'S',
    vatPercent: 15,
    vatAmount: 3,
  })),
  ...changes,
})
