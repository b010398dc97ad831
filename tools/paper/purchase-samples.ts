/*
 * Supplies the company and purchase of each sample purchase document; whoever prints one adds the
 * format and the roll width. The keys become part of the picture names in photograph-paper.ts, so
 * renaming one changes which words select it.
 */
import type { PurchaseDocumentInput } from '#main/procurement/document/purchase-document.ts'
import { TEST_PURCHASE, TEST_RETURN } from '#main/procurement/document/test-document.ts'
import { SAMPLES, unbroken } from './samples.ts'

/**
 * The sales samples' company, logo included, with a footer added. The return and the extremes use
 * barer companies, which leave the optional details out.
 */
const company = { ...SAMPLES.sale.company, footerText: 'Thank you for shopping with us.' }

/** The purchase document, from the everyday to the longest texts and amounts that a shop can enter. */
export const PURCHASE_SAMPLES = {
  invoice: { company, purchase: TEST_PURCHASE },
  return: { company: { name: 'Palm Market' }, purchase: TEST_RETURN },
  'sixty-lines': {
    company,
    purchase: { ...TEST_PURCHASE, lines: Array(30).fill(TEST_PURCHASE.lines).flat() },
  },
  extremes: {
    company: { name: unbroken(120) },
    purchase: {
      ...TEST_PURCHASE,
      supplierInvoiceNumber: unbroken(120),
      notes: unbroken(500),
      total: 141_975_205,
      lines: TEST_PURCHASE.lines.map(line => ({
        ...line,
        productName: unbroken(200),
        productSku: unbroken(64),
        quantity: 10_000,
        unitPrice: 12_345.67,
        discount: 12_345.67,
        tax: 18_518_505,
        lineTotal: 141_975_205,
      })),
    },
  },
} satisfies Record<string, Pick<PurchaseDocumentInput, 'company' | 'purchase'>>
