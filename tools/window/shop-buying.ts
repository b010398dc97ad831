/*
 * Fills a shop with suppliers, purchases, payments and returns through the page's desktop API.
 * `buyAndReturn` runs three scripts in a fixed order: the first creates the suppliers, the second
 * buys from three of them and sends goods back, and the third sells butter and takes some of it
 * back. Products are looked up in the shop's own list, and a missing one throws, so the shelves
 * have to be stocked beforehand.
 */
import type { Page } from './page.ts'

/** The suppliers of `buyAndReturn`, one of each kind. */
export const SUPPLIERS = {
  /** Registered for VAT, with a full card, a paper, products and documents of every kind. */
  dairy: 'شركة ألبان الوادي الأخضر',
  /** Not registered; paid in full and then sent goods back, so it owes the shop. */
  farm: 'مزرعة أبو فهد',
  /** Foreign, and not yet paid. */
  importer: 'Mediterranean Fine Foods Import and Export Company, Limassol',
  /** A name and nothing else. */
  bare: 'Corner Wholesale',
  disabled: 'مؤسسة التغليف الحديث',
}

/** The dairy's first purchase, in a shop that had bought nothing before: with a paper, payments and a return. */
export const DAIRY_PURCHASE = 'PUR-000001'

/**
 * Suppliers, purchases in every state of payment, and returns to suppliers and from a customer. The shelves must
 * be stocked, and the owner signed in.
 */
export async function buyAndReturn(page: Page): Promise<void> {
  // The ids return to the test and go into the next script as JSON, since the scripts share no
  // variables in the page.
  const supplierIds = await page.evaluate<SupplierIds>(`(${enrolInPage})(${JSON.stringify(SUPPLIERS)})`)
  await page.evaluate(`(${buyInPage})(${JSON.stringify(supplierIds)})`)
  await page.evaluate(`(${takeBackInPage})()`)
}

/**
 * The suppliers that `buyInPage` trades with. The bare and the disabled one are created too, but
 * nothing is bought from them, so their ids aren't passed on.
 */
type SupplierIds = Record<'dairy' | 'farm' | 'importer', string>

// these functions are serialized and run in the page, so they must not use outer variables

async function enrolInPage(names: typeof SUPPLIERS): Promise<SupplierIds> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { products, suppliers } = desktopApi
  // The dairy is linked to the first three products of the list, or to fewer if the shop has
  // fewer.
  const dairy = await suppliers.create({
    name: names.dairy,
    phone: '0554001122',
    email: 'orders@green-valley.example',
    productIds: (await products.list({})).items.slice(0, 3).map(({ id }) => id),
    attachments: [
      { fileName: 'السجل التجاري.pdf', mimeType: 'application/pdf', dataBase64: btoa('%PDF-1.4\n%%EOF\n') },
    ],
    profile: {
      legalName: 'شركة ألبان الوادي الأخضر المحدودة',
      entityType: 'company',
      commercialRegistration: '1010456789',
      vatStatus: 'registered',
      vatNumber: '300456789100003',
      city: 'الرياض',
      district: 'السلي',
      street: 'طريق الخرج',
      buildingNumber: '3120',
      postalCode: '14322',
      additionalNumber: '6654',
      contactName: 'ماجد القحطاني',
      telephone: '011 240 8800',
      paymentTerms: 'تحويل خلال 30 يومًا',
      dueDays: 30,
      creditLimit: 50_000,
    },
  })
  const farm = await suppliers.create({
    name: names.farm,
    phone: '0503334455',
    profile: { entityType: 'individual', vatStatus: 'unregistered', city: 'الخرج' },
  })
  const importer = await suppliers.create({
    name: names.importer,
    phone: '+357 25 123 456',
    email: 'export.department@mediterranean-fine-foods.example',
    profile: { entityType: 'foreign', country: 'CY', city: 'Limassol', dueDays: 60 },
  })
  await suppliers.create({ name: names.bare })
  // Disabling takes an id, so this supplier is created like the others first.
  await suppliers.disable((await suppliers.create({ name: names.disabled })).id)
  return { dairy: dairy.id, farm: farm.id, importer: importer.id }
}

async function buyInPage({ dairy, farm, importer }: SupplierIds): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { products, purchases, suppliers } = desktopApi
  const { items } = await products.list({})
  // Throws on an unknown SKU, so that a purchase is not sent with a product id missing.
  const idOf = (sku: string) => {
    const product = items.find(product => product.sku === sku)
    if (!product) throw new Error(`The shop has no product ${sku}`)
    return product.id
  }
  // The recoverable share of VAT is in basis points: the default 10,000 is all of it, 5,000 is
  // half and 0 is none.
  const line = (sku: string, quantity: number, unitPrice: number, vatRecoveryBps = 10_000) => ({
    productId: idOf(sku),
    quantity,
    unitPrice,
    vatRecoveryBps,
  })
  // The `en-CA` locale writes year, month and day with hyphens, in the page's time zone. A
  // negative count lies in the past, so `inDays(-2)` is the day before yesterday.
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleDateString('en-CA')

  // The goods cost 816 + 675 + 220.80 = 1,711.80 before discounts, extra costs and tax. Only 500
  // is paid at once, which leaves a balance for the payment below.
  const { purchase: first } = await purchases.complete({
    supplierId: dairy,
    supplierInvoiceNumber: 'GV-20418',
    branchName: 'فرع العليا',
    warehouseName: 'المستودع المبرد',
    lines: [
      { ...line('MILK-1L', 240, 3.4), batchNumber: 'L-2291', producedAt: inDays(-2), expiresAt: inDays(12) },
      { ...line('YOG-170', 60, 11.25), discount: 25, batchNumber: 'Y-77', expiresAt: inDays(25) },
      line('LABNEH', 48, 4.6, 5000),
    ],
    purchaseDiscount: 40,
    additionalCost: 80,
    additionalTax: 12,
    additionalVatRecoveryBps: 10_000,
    payments: [{ method: 'cash', amount: 500 }],
    attachments: [{ fileName: 'GV-20418.xml', mimeType: 'application/xml', dataBase64: btoa('<Invoice/>') }],
    notes: 'التسليم صباحًا من الباب الخلفي',
  })
  // Brings the payments on this purchase to 900, so that it stays partly paid.
  await purchases.recordPayment({
    supplierId: dairy,
    purchaseId: first.id,
    method: 'transfer',
    amount: 400,
    reference: 'TR-5520',
  })
  // Sends back 12 of the 240 units of milk, so the purchase is returned only in part.
  await purchases.createReturn({
    originalPurchaseId: first.id,
    lines: [{ productId: idOf('MILK-1L'), quantity: 12 }],
    reason: 'عبوات منتفخة',
    notes: 'استلمها السائق',
    supplierCreditNoteNumber: 'CN-311',
  })
  // 40 × 7 is 280, and with 15% VAT it comes to the 322 paid here, so nothing stays open on this
  // purchase.
  await purchases.complete({
    supplierId: dairy,
    supplierInvoiceNumber: 'GV-20533',
    lines: [line('BUTTER-2', 40, 7)],
    payments: [{ method: 'card', amount: 322 }],
  })
  // Names the supplier but no purchase, unlike the transfer above.
  await suppliers.recordPayment({ supplierId: dairy, method: 'cash', amount: 150 })

  // 20 × 4 is the 80 paid in cash: the farm isn't registered for VAT, so none is added and none is
  // recovered.
  const { purchase: fromFarm } = await purchases.complete({
    supplierId: farm,
    lines: [line('LABNEH', 20, 4, 0)],
    payments: [{ method: 'cash', amount: 80 }],
  })
  // Comes after the full payment, so the farm owes the shop for the goods sent back: 3 × 4 = 12.
  await purchases.createReturn({
    originalPurchaseId: fromFarm.id,
    lines: [{ productId: idOf('LABNEH'), quantity: 3 }],
    reason: 'طعم حامض',
  })
  // Has no payments, so the goods for 1,200 × 10.5 = 12,600 and the additional cost of 950 are
  // still owed.
  await purchases.complete({
    supplierId: importer,
    supplierInvoiceNumber: 'MFF/2026/0917',
    lines: [line('YOG-170', 1200, 10.5, 0)],
    additionalCost: 950,
  })
}

async function takeBackInPage(): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { products, sales } = desktopApi
  const [butter] = (await products.list({ search: 'BUTTER-2' })).items
  if (!butter) throw new Error('The shop has no butter')
  // The payment is worked out from the product's current price, so it matches the line whatever
  // the butter costs: at 13.50 each it is 27.
  const { sale } = await sales.complete({
    saleType: 'cash',
    lines: [{ productId: butter.id, quantity: 2, unitPrice: butter.sellingPrice }],
    payments: [{ method: 'card', amount: 2 * butter.sellingPrice }],
  })
  // Needs the id of the sale just made. One of the two packs comes back, so the sale is returned
  // in part, and the refund goes to the card it was paid with.
  await sales.createReturn({
    originalSaleId: sale.id,
    lines: [{ productId: butter.id, quantity: 1 }],
    reason: 'Bought by mistake',
    refundMethod: 'card',
  })
}
