/** What a column of an import file can fill, in the order of the exported columns. */
export const PRODUCT_IMPORT_FIELDS = [
  'sku',
  'name',
  'nameAr',
  'nameEn',
  'barcode',
  'category',
  'brand',
  'unit',
  'purchasePrice',
  'sellingPrice',
  'taxRate',
  'minStock',
  'maxStock',
  'initialStock',
  'supplier',
  'trackExpiry',
  'description',
  'isActive',
] as const
export type ProductImportField = (typeof PRODUCT_IMPORT_FIELDS)[number]
