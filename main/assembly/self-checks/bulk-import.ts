/*
 * Opens the database directly, signs in as the product check's administrator and imports a CSV
 * file, named by the environment, through the catalog service. It then times two lookups and
 * returns the figures, or throws if too few rows were created, one failed or the barcode isn't
 * found. The shop must have been set up beforehand, because the login needs an account that
 * already exists.
 */
import { existsSync } from 'node:fs'
import { openReadyDatabase, recordDiagnostic, requirePermission } from '#main/runtime/index.ts'
import type { Application } from '../application.ts'
import { databaseOptions } from '../database-options.ts'
import { createShopServices } from '../shop-services.ts'
import { PRODUCT_ADMINISTRATOR } from './accounts.ts'

/**
 * Pairs each product field with a column of the same name, so the file's header has to use these
 * names.
 */
const MAPPING = {
  sku: 'sku',
  name: 'name',
  unit: 'unit',
  purchasePrice: 'purchasePrice',
  sellingPrice: 'sellingPrice',
  barcode: 'barcode',
  initialStock: 'initialStock',
  category: 'category',
  brand: 'brand',
} as const

/** How many rows may be missing from the result: the file can hold a few duplicates. */
const TOLERATED = 50

/** Imports a large file in a shop that the product acceptance check has set up, without a window. */
export async function runProductAcceptanceBulkOnly({ host, jobs, runMode }: Application) {
  recordDiagnostic('info', 'app', `Starting ${runMode} headless bulk import`)
  const { client } = openReadyDatabase(databaseOptions(host))
  const { access, catalog } = createShopServices(client, {
    jobs,
    secureStorage: host.secureStorage,
    userDataFolder: host.folders.userData,
  })
  const actor = requirePermission(await access.auth.login(PRODUCT_ADMINISTRATOR), 'products.import')

  const { GANTRIX_STORE_BULK_IMPORT_CSV: path = '', PRODUCT_ACCEPTANCE_IMPORT_ROWS: rows = '40000' } =
    process.env
  // With the default of 40,000 rows, at least 39,950 must be created for the check to pass.
  const requested = Number.parseInt(rows, 10)
  if (!existsSync(path)) throw new Error(`Bulk import CSV was not found at ${path || '(unset)'}`)
  const { created, failed } = await catalog.productImport.executeFromCsvPath(
    path,
    {
      mapping: MAPPING,
      duplicateSkuMode: 'skip',
      duplicateBarcodeMode: 'skip',
      replaceStock: false,
      batchSize: 250,
    },
    actor,
    ({ processed, total }) => {
      // The second test also reports the end when the total is no multiple of 5,000, such as
      // 12,300.
      if (processed % 5000 === 0 || processed === total)
        recordDiagnostic('info', 'product-acceptance.bulk', `Import progress ${processed}/${total}`)
    },
  )

  // The time spans the barcode lookup and the search by SKU, but only the barcode's result decides
  // whether the check passes.
  const start = performance.now()
  const found = catalog.product.findByBarcode('6294000000000')
  catalog.product.list({
    search: 'UI-BULK-039999',
    status: 'all',
    itemKind: 'all',
    categoryId: null,
    brandId: null,
    sortBy: 'sku',
    sortDirection: 'asc',
    page: 1,
    pageSize: 5,
  })
  const lookupMs = Math.round(performance.now() - start)
  // not `<`: a number of rows that can't be read fails as well
  if (!found || failed > 0 || !(created >= requested - TOLERATED))
    throw new Error(`Main-process bulk import failed: created=${created} failed=${failed}`)
  return {
    phase: 'product-acceptance-bulk',
    testD_bulkImportCount: requested,
    testD_importCreated: created,
    testD_importFailed: failed,
    testD_barcodeLookupMs: lookupMs,
    testD_mainProcess: true,
  }
}
