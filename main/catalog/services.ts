/*
 * Builds the catalog's services, each on the same `db`. `correctOpenCounts` comes from the caller
 * and goes only to the product import. The default units aren't written here; that takes a call to
 * `seedDefaults`.
 */
import type { Db } from '#main/runtime/index.ts'
import { ProductImportService } from './import/product-import-service.ts'
import type { CorrectOpenCounts } from './import/write-imported.ts'
import { ModifierService } from './modifiers/modifier-service.ts'
import { ProductService } from './products/product-service.ts'
import { BrandService } from './references/brand-service.ts'
import { CatalogSeedService } from './references/catalog-seed-service.ts'
import { CategoryService } from './references/category-service.ts'
import { UnitService } from './references/unit-service.ts'

interface CatalogOptions {
  readonly correctOpenCounts: CorrectOpenCounts
}

/**
 * Derived from the factory, so a service added there appears in the type by itself.
 */
export type CatalogServices = ReturnType<typeof createCatalogServices>

export const createCatalogServices = (db: Db, { correctOpenCounts }: CatalogOptions) => ({
  product: new ProductService(db),
  productImport: new ProductImportService(db, correctOpenCounts),
  category: new CategoryService(db),
  brand: new BrandService(db),
  unit: new UnitService(db),
  seed: new CatalogSeedService(db),
  modifier: new ModifierService(db),
})
