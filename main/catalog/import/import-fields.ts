import { PRODUCT_IMPORT_FIELDS, type ProductImportField } from '#contract/product-import-fields.ts'

export const REQUIRED_IMPORT_FIELDS = ['sku', 'name', 'unit', 'purchasePrice', 'sellingPrice'] as const

export const NUMBER_FIELDS: readonly ProductImportField[] = [
  'purchasePrice',
  'sellingPrice',
  'minStock',
  'maxStock',
  'initialStock',
]

/** Fields in which an invisible direction mark, copied from an Arabic text, is never meant. */
export const MARKLESS_FIELDS: readonly ProductImportField[] = [...NUMBER_FIELDS, 'sku', 'barcode', 'unit']

/** The headers that select each field, in the form that `normalizeHeader` returns. */
const HEADER_KEYS: Readonly<Record<ProductImportField, readonly string[]>> = {
  sku: ['sku', 'productsku', 'code'],
  name: ['name', 'productname', 'product'],
  nameAr: ['namear', 'arabicname', 'arabic'],
  nameEn: ['nameen', 'englishname', 'english'],
  barcode: ['barcode', 'barcodes', 'ean', 'upc'],
  category: ['category'],
  brand: ['brand'],
  unit: ['unit', 'units', 'uom'],
  purchasePrice: ['purchaseprice', 'cost', 'costprice'],
  sellingPrice: ['sellingprice', 'price', 'saleprice'],
  taxRate: ['taxrate', 'tax', 'vat'],
  minStock: ['minstock', 'minimumstock'],
  maxStock: ['maxstock', 'maximumstock'],
  initialStock: ['initialstock', 'openingstock', 'stock', 'qty', 'quantity'],
  supplier: ['supplier', 'vendor'],
  trackExpiry: ['trackexpiry', 'expiry'],
  description: ['description', 'notes'],
  isActive: ['isactive', 'active', 'status'],
}

export const HEADER_ALIASES: ReadonlyMap<string, ProductImportField> = new Map(
  PRODUCT_IMPORT_FIELDS.flatMap(field => HEADER_KEYS[field].map(key => [key, field] as const)),
)

/** The template leaves out the last two columns of the export. */
export const PRODUCT_IMPORT_TEMPLATE_HEADERS = PRODUCT_IMPORT_FIELDS.slice(0, 16)

export const PRODUCT_IMPORT_TEMPLATE_SAMPLE: readonly string[] = [
  'SKU-001',
  'Sample Product',
  'منتج تجريبي',
  'Sample Product',
  '6291000123456',
  'Grocery',
  'Generic',
  'pc',
  '10.00',
  '15.00',
  '15',
  '5',
  '100',
  '50',
  'Main Supplier',
  'false',
]
