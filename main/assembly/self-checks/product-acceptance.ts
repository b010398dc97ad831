/*
 * Takes a product from creation to sale through the page's desktop API, with two CSV imports in
 * between. flow stops at the first check that fails and otherwise returns the bulk import's
 * counts, which runProductAcceptanceSmokeTest judges and reports. It starts by creating the first
 * administrator, so the database must not have one yet.
 */
import type { DesktopApi } from '#contract/desktop-api.ts'
import type { HostWindow } from '#host/desktop-host.ts'
import { PRODUCT_ADMINISTRATOR } from './accounts.ts'
import { type Check, executeRenderer } from './in-page.ts'

const BULK_ROWS = 200

/** A product made by hand, scans, imports of one row and of many, and a sale. */
export async function runProductAcceptanceSmokeTest(window: HostWindow) {
  const { created, failed, lookupMs } = await executeRenderer(window, flow, {
    administrator: PRODUCT_ADMINISTRATOR,
    bulkRows: BULK_ROWS,
  })
  // Fewer than 200 created products can still pass, but a single failed row can't.
  if (created < 1 || failed > 0) throw new Error('Product acceptance bulk import failed')
  // The fixed trues hold because flow throws as soon as a check of the tests A to C fails.
  return {
    phase: 'product-acceptance',
    testA_manualProductSale: true,
    testB_barcodeLookupAndRepeat: true,
    testC_excelImportAndSale: true,
    testD_bulkImportCount: BULK_ROWS,
    testD_importCreated: created,
    testD_importFailed: failed,
    testD_barcodeLookupMs: lookupMs,
  }
}

interface Input {
  readonly administrator: typeof PRODUCT_ADMINISTRATOR
  readonly bulkRows: number
}

async function flow(api: DesktopApi, { administrator, bulkRows }: Input, check: Check) {
  // Imports in two steps: the preview suggests a column mapping, and the import uses it unchanged.
  // The caller gets the import's counts together with the preview's number of error rows.
  const importCsv = async (fileName: string, lines: string[]) => {
    // btoa takes only characters up to U+00FF, so the lines must stay within that range.
    const file = { fileName, mimeType: 'text/csv', dataBase64: btoa(lines.join('\n')) }
    const preview = await api.products.previewImport(file)
    // Taken after the preview and before the import, so lookupMs takes in the import as well as
    // the barcode lookup after it.
    const start = performance.now()
    const result = await api.products.executeImport({
      file,
      mapping: preview.suggestedMapping,
      duplicateSkuMode: 'skip',
      duplicateBarcodeMode: 'skip',
      batchSize: 250,
    })
    return { ...result, start, errorRows: preview.errorRows }
  }

  await api.auth.bootstrap({ ...administrator, confirmPassword: administrator.password })
  const unit = (await api.units.list({ search: '', status: 'all' }))[0]
  check(unit, 'Default unit missing')

  const barcode = '6292000000001'
  const { id, sellingPrice } = await api.products.create({
    sku: 'ACC-MANUAL-001',
    name: 'Acceptance Manual Product',
    nameEn: 'Acceptance Manual Product',
    nameAr: 'منتج قبول يدوي',
    unitId: unit.id,
    purchasePrice: 5,
    sellingPrice: 9.5,
    taxRate: 0,
    minStock: 1,
    initialStock: 10,
    trackExpiry: false,
    isActive: true,
    barcodes: [{ barcode, isPrimary: true }],
    priceLevels: [],
  })
  check((await api.products.get(id)).quantityOnHand === 10, 'Test A initial stock failed')
  const found = await api.products.list({
    search: 'ACC-MANUAL-001',
    status: 'all',
    categoryId: null,
    brandId: null,
    sortBy: 'sku',
    sortDirection: 'asc',
    page: 1,
    pageSize: 10,
  })
  check(
    found.items.some(item => item.id === id),
    'Test A search failed',
  )

  check((await api.products.findByBarcode(barcode))?.id === id, 'Test B first scan failed')
  // Scans the same barcode again to show that a lookup can be repeated.
  check(await api.products.findByBarcode(barcode), 'Test B repeat scan failed')

  const template = await api.products.downloadImportTemplate({ format: 'csv' })
  check(template.dataBase64, 'Template download failed')

  const single = await importCsv('acceptance-import.csv', [
    'sku,name,unit,purchasePrice,sellingPrice,taxRate,barcode,category,brand,minStock,maxStock,initialStock',
    'ACC-IMP-001,Imported Product,pc,4.00,8.00,0,6292000000002,Grocery,Generic,1,100,25',
  ])
  // The preview's errors are looked at only after the import has run, because importCsv does both.
  check(single.errorRows === 0, 'Test C preview has errors')
  check(single.created >= 1, 'Test C import did not create product')
  check(await api.products.findByBarcode('6292000000002'), 'Test C barcode lookup failed')

  const digits = (index: number, length: number) => String(index).padStart(length, '0')
  // Row 0 becomes ACC-BULK-000000 with the barcode 6293000000000, which is looked up below. The
  // padding keeps each barcode at 13 digits.
  const { created, failed, start } = await importCsv('acceptance-bulk.csv', [
    'sku,name,unit,purchasePrice,sellingPrice,barcode,initialStock',
    ...Array.from(
      { length: bulkRows },
      (_, i) => `ACC-BULK-${digits(i, 6)},Bulk ${i},pc,1.00,2.00,6293${digits(i, 9)},0`,
    ),
  ])
  check(await api.products.findByBarcode('6293000000000'), 'Test D barcode lookup failed after bulk import')
  const lookupMs = Math.round(performance.now() - start)

  // Sells the product made by hand, not an imported one, so its stock of 10 must drop to 9.
  const { sale } = await api.sales.complete({
    saleType: 'cash',
    lines: [{ productId: id, quantity: 1, unitPrice: sellingPrice }],
    payments: [{ method: 'cash', amount: sellingPrice }],
  })
  check(sale.id, 'Test A sale completion failed')
  check((await api.products.get(id)).quantityOnHand === 9, 'Test A inventory decrease failed')
  return { created, failed, lookupMs }
}
