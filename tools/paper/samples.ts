/*
 * Builds the sales documents that the paper pictures and tests print, with amounts that are
 * calculated rather than typed in. GOODS go through saleOf, which prices the lines and adds them
 * up, and saleOnAccount changes the payment where part of the total stays open. SAMPLES combines
 * these sales with a company and other details. It is all computed on import and comes out the
 * same each time, so tests can compare a printed page with known values.
 */
import { createHash } from 'node:crypto'
import { PNG } from 'pngjs'
import type { DocumentLine, DocumentSale } from '#common/documents/document-input.ts'
import { buildPhase1QrBase64 } from '#common/documents/phase1-qr.ts'
import { type DocumentChanges, testLine } from '#common/documents/test-documents.ts'
import { sumOf } from '#common/sum-of.ts'
import { generateQRDataURL } from '#main/einvoice/qr/qr-image.ts'
import { generateTLVString } from '#main/einvoice/qr/tlv.ts'

const company = {
  name: 'أسواق النخيل',
  legalName: 'شركة أسواق النخيل الذهبي للمواد الغذائية المحدودة',
  address: '7421 طريق الملك فهد، حي العليا، الرياض',
  phone: '+966 11 234 5678',
  vatNumber: '310122393500003',
  crNumber: '1010654321',
  postalCode: '12214',
  logoMimeType: 'image/png',
  logoData: drawLogo(),
}

/** Shaped like a signed invoice's, and as long: the last four fields have the lengths of real ones. */
export function signedQrPayload(sellerName = company.legalName, seed = ''): string {
  // SHAKE256 gives as many bytes as asked for, and the same ones for the same seed. That lets a
  // test call signedQrPayload again and compare the result with what it scanned. 32 bytes become
  // 44 characters of Base64, and 71 become 96.
  const noise = (outputLength: number) =>
    createHash('shake256', { outputLength }).update(seed).digest('base64')
  return generateTLVString({
    sellerName,
    vatNumber: company.vatNumber,
    timestamp: '2026-03-07T08:05:09',
    invoiceTotal: '1234.50',
    vatTotal: '161.02',
    invoiceHash: noise(32),
    digitalSignature: noise(71),
    publicKey: noise(88),
    certificateSignature: noise(72),
  })
}

/**
 * The amounts are those of the credit note, which returns the first of the GOODS: 2 × 11.50 is
 * 23.00, and 15% tax adds 3.45. Change them together.
 */
export const UNSIGNED_QR_PAYLOAD = buildPhase1QrBase64({
  sellerName: company.legalName,
  vatNumber: company.vatNumber,
  timestamp: '2026-03-07T05:05:09.000Z',
  totalIncludingVat: '26.45',
  vatTotal: '3.45',
})

function qrImage(payload: string): string {
  const image = generateQRDataURL(payload, { width: 480, margin: 1 })
  // Fails on import, so no sample is ever printed without its QR code.
  if (!image.success) throw image.error
  return image.data
}

/**
 * These lines add up to 231.20 net and 23.43 tax. The total of 254.63 is expected literally in
 * printed-paper.test.ts, so a changed price or quantity has to be changed there too.
 */
const GOODS: readonly Partial<DocumentLine>[] = [
  { productName: 'حليب طازج كامل الدسم 2 لتر', unitPrice: 11.5, quantity: 2, brandName: 'مزارع الوادي' },
  {
    productName: 'قهوة عربية مختصة بالهيل والزعفران، تحميص فاتح، عبوة عائلية فاخرة (500 جرام)',
    unitPrice: 148,
    quantity: 1,
    discount: 14.8,
    barcode: '6281000000017',
    modifiers: [
      { name: 'طحن ناعم', quantity: 1 },
      { name: 'Extra cardamom', quantity: 2 },
    ],
  },
  { productName: '7 Grain Crackers (Family Pack)', unitPrice: 6.25, quantity: 12, taxRateBps: 0 },
]

function saleOf(goods: readonly Partial<DocumentLine>[]): Partial<DocumentSale> {
  const priced = goods.map((changes, index) => {
    // The sample's own fields come last and win, so the extremes can replace the numbered SKU with
    // a long one.
    const line = testLine({ productSku: `SKU-${1001 + index}`, ...changes })
    const net = line.unitPrice * line.quantity - line.discount
    // The rate is in hundredths of a percent. For 133.20 at 1500, 133.2 × 1500 / 100 is 19,980
    // thousandths short of nothing but hundredths: 1998 after the division by 100 of the rate,
    // which gives 19.98. A line without a rate bears no tax.
    const tax = Math.round((net * (line.taxRateBps ?? 0)) / 100) / 100
    return { net, tax, line: { ...line, lineTotal: net + tax } }
  })
  const taxableAmount = sumOf(priced, ({ net }) => net)
  const tax = sumOf(priced, ({ tax }) => tax)
  const discount = sumOf(priced, ({ line }) => line.discount)
  const total = taxableAmount + tax
  // Cash is rounded up to the next 50: 254.63 is paid with 300, which leaves 45.37 in change. A
  // total that is a multiple of 50 gives no change.
  const amountPaid = Math.ceil(total / 50) * 50
  return {
    subtotal: taxableAmount + discount,
    discount,
    taxableAmount,
    tax,
    total,
    amountPaid,
    change: amountPaid - total,
    paymentMethod: 'cash',
    taxRateLabel: 'Tax 15%',
    cashierName: 'نورة العتيبي',
    branchName: 'فرع العليا',
    tableNumber: 'T-12',
    orderType: 'dine-in',
    uuid: '3cf5ee18-ee25-44ea-a444-2c37ba7f28be',
    qrDataUrl: qrImage(signedQrPayload()),
    isQrSigned: true,
    lines: priced.map(({ line }) => line),
  }
}

function saleOnAccount(goods: readonly Partial<DocumentLine>[], amountPaid = 100): Partial<DocumentSale> {
  const sale = saleOf(goods)
  // Replaces the cash payment of saleOf: with 100 paid of 254.63, 154.63 stays on account and
  // there is no change to give.
  return { ...sale, amountPaid, change: 0, onAccount: (sale.total ?? 0) - amountPaid }
}

const businessBuyer: Partial<DocumentSale> = {
  invoiceKind: 'standard',
  customerName: 'مؤسسة البناء الحديث للمقاولات العامة',
  customerVatNumber: '300000000000003',
  customerCrNumber: '4030123456',
  customerPhone: '+966 55 123 4567',
  customerAddress: '2817 شارع التحلية، حي الأندلس، جدة 23326',
}
const returnPolicy = 'يُقبل الإرجاع خلال 7 أيام بالفاتورة الأصلية، والاستبدال خلال 14 يومًا.'
/**
 * Has no space at which a line could wrap. The length should be even, since repeat drops the
 * fraction: 5 would give 4 characters.
 */
export const unbroken = (length: number) => 'W0'.repeat(length / 2)

/** What a shop prints, from the everyday to the longest texts and amounts that it can enter. */
export const SAMPLES = {
  sale: { company, returnPolicy, sale: saleOf(GOODS) },
  standard: { company, sale: { ...saleOnAccount(GOODS), ...businessBuyer, clearancePending: true } },
  'credit-note': {
    company: { name: 'Palm Market', vatNumber: company.vatNumber },
    sale: {
      ...saleOnAccount(GOODS.slice(0, 1), 10),
      docKind: 'return',
      invoiceNumber: 'RET-000007',
      originalInvoiceNumber: 'INV-000042',
      qrDataUrl: qrImage(UNSIGNED_QR_PAYLOAD),
      isQrSigned: false,
      uuid: null,
      noteReason: 'العبوة تالفة عند الاستلام ولا يوجد بديل',
      customerName: 'Ahmed Al-Harbi',
    },
  },
  'sixty-lines': { company, returnPolicy, sale: saleOf(Array(20).fill(GOODS).flat()) },
  extremes: {
    company: { ...company, name: unbroken(120), vatNumber: null, taxId: unbroken(64), phone: unbroken(32) },
    sale: {
      ...saleOnAccount([
        { productName: unbroken(200), productSku: unbroken(64), barcode: unbroken(64), unitPrice: 1250 },
        { productName: 'ضيافة حفل كامل', unitPrice: 12_345.67, quantity: 100, discount: 12_345.67 },
      ]),
      ...businessBuyer,
      invoiceNumber: `${unbroken(16)}-000042`,
      customerName: unbroken(120),
      branchName: unbroken(120),
    },
  },
} satisfies Record<string, DocumentChanges>

/** Green and gold rings, as Base64. */
function drawLogo(): string {
  const size = 400
  const logo = new PNG({ width: size, height: size })
  for (let pixel = 0; pixel < size * size; pixel++) {
    // Rings are 50 dots wide around the centre. A dot 75 away is in ring 1, which is green; even
    // rings are gold. From 200 on, the ring is 4 or more and the dot stays unpainted.
    const ring = Math.floor(Math.hypot((pixel % size) - size / 2, pixel / size - size / 2) / (size / 8))
    if (ring < 4) logo.data.set(ring % 2 ? [16, 94, 60, 255] : [232, 196, 104, 255], pixel * 4)
  }
  return PNG.sync.write(logo).toString('base64')
}
