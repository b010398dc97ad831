/*
 * Defines the input, the queries and the answers for products, and the channels that carry them.
 * One base schema holds the rules for single fields. Creation adds the rules between fields, while
 * a change adds only the product's id and skips those rules. Parsing trims texts and fills in
 * defaults, so later code gets a normalized record. Other contracts reuse some pieces, such as the
 * status filter.
 */
import { z } from 'zod'
import { VAT_CATEGORIES } from '#common/vat-exemptions.ts'
import { isoDateTimeSchema, moneySchema, pageFields, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { countedPageOf, searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { trimmedText } from './shared-fields.ts'

export const productStatusFilterSchema = z.enum(['all', 'active', 'disabled'])
const productSortFieldSchema = z.enum(['name', 'sku', 'sellingPrice', 'createdAt'])
const productSortDirectionSchema = z.enum(['asc', 'desc'])
const productItemKindSchema = z.enum(['sale', 'supply'])
export type ProductItemKind = z.infer<typeof productItemKindSchema>
/**
 * Like the status filter, this adds 'all' to the values that a product can have, so 'all' can be
 * asked for but never stored as a kind.
 */
const productItemKindFilterSchema = z.enum(['all', 'sale', 'supply'])
export const vatCategorySchema = z.enum(VAT_CATEGORIES)

export const nameSchema = trimmedText(1, 200, schemaText(formMessages.name))
/**
 * Trimming comes before the pattern: ' TEA-1 ' becomes 'TEA-1' and passes, while 'TEA 1' fails for
 * its inner space. A wrong length and a wrong character give the same message.
 */
const skuSchema = trimmedText(1, 64, schemaText(formMessages.sku)).regex(
  /^[A-Za-z0-9._-]+$/,
  schemaText(formMessages.sku),
)
/**
 * Narrower than the SKU, as dots and underscores are refused. Case is kept, so 'abc' and 'ABC' are
 * two barcodes.
 */
export const barcodeSchema = trimmedText(3, 64, schemaText(formMessages.barcode)).regex(
  /^[A-Za-z0-9-]+$/,
  schemaText(formMessages.barcode),
)
/** The reason that a zero-rated or exempt item must carry. */
export const exemptionCodeSchema = z
  .string()
  .trim()
  .max(32)
  .regex(/^VATEX-SA-[A-Z0-9-]+$/)
  .nullish()

/**
 * The filters and the sorting have defaults, so the code that runs the query finds them set. No
 * category or brand is null after parsing, not undefined.
 */
export const productListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('all'),
  itemKind: productItemKindFilterSchema.default('all'),
  categoryId: recordIdSchema.nullable().default(null),
  brandId: recordIdSchema.nullable().default(null),
  sortBy: productSortFieldSchema.default('name'),
  sortDirection: productSortDirectionSchema.default('asc'),
  ...pageFields,
})
export type ProductListQuery = z.infer<typeof productListQuerySchema>

/**
 * A barcode is not primary unless it says so, and a product whose barcodes are all secondary is
 * accepted.
 */
const productBarcodeInputSchema = z.object({
  barcode: barcodeSchema,
  isPrimary: z.boolean().default(false),
})
export type ProductBarcodeInput = z.infer<typeof productBarcodeInputSchema>

/**
 * Capitals in the key are refused, not lowered: 'vip' passes and 'VIP' fails. That is why the
 * check for repeated keys can compare them as they are.
 */
const productPriceLevelInputSchema = z.object({
  key: z
    .string()
    .trim()
    .min(1)
    .max(32)
    .regex(/^[a-z0-9_-]+$/),
  label: z.string().trim().min(1).max(64),
  price: moneySchema,
})
export type ProductPriceLevelInput = z.infer<typeof productPriceLevelInputSchema>

export const MAX_BARCODES = 20
export const MAX_STOCK_LEVEL = 1_000_000
/**
 * Whole units only, from 0 to the maximum, both included; used for the minimum, the maximum and
 * the opening stock.
 */
const stockLevelSchema = z.int().min(0).max(MAX_STOCK_LEVEL)
const optionalNameSchema = z.string().trim().max(200).optional()

/**
 * Holds only rules that concern one field, because creation and change share it. A default here
 * also applies to a change: an update of a disabled product that leaves out `isActive` is parsed
 * as active, and one without `barcodes` as having an empty list. Fields that are merely optional
 * stay absent.
 */
const productBaseSchema = z.object({
  sku: skuSchema,
  name: nameSchema,
  nameAr: optionalNameSchema,
  nameEn: optionalNameSchema,
  description: z.string().trim().max(2000).optional(),
  categoryId: recordIdSchema.nullish(),
  brandId: recordIdSchema.nullish(),
  unitId: recordIdSchema,
  /** Left out if none was entered: the selling price before VAT then stands in for it. */
  purchasePrice: moneySchema.optional(),
  sellingPrice: moneySchema,
  taxRate: z.number().min(0).max(100).optional(),
  minStock: stockLevelSchema.default(0),
  maxStock: stockLevelSchema.nullish(),
  initialStock: stockLevelSchema.optional(),
  supplierName: optionalNameSchema,
  expiryDate: z.string().trim().max(32).nullish(),
  trackExpiry: z.boolean().default(false),
  isActive: z.boolean().default(true),
  taxCategory: vatCategorySchema.optional(),
  taxExemptionCode: exemptionCodeSchema,
  itemKind: productItemKindSchema.optional(),
  barcodes: z.array(productBarcodeInputSchema).max(MAX_BARCODES).default([]),
  priceLevels: z.array(productPriceLevelInputSchema).max(10).default([]),
  imageMimeType: z.enum(['image/png', 'image/jpeg', 'image/webp']).nullish(),
  imageData: z.string().max(350_000).nullish(),
})

/**
 * A set drops repetitions, so ['a', 'a'] has size 1 against length 2 and fails. The comparison is
 * exact, and an empty list passes.
 */
const allDiffer = (texts: string[]) => new Set(texts).size === texts.length

/**
 * The checks are reported in this order, which the tests rely on. `== null` covers both null and
 * undefined, so a missing maximum means no limit, but 0 is a real one: with a minimum of 5 it is
 * refused. An expiry date is needed only if expiry is tracked and the opening stock is above 0.
 * Barcodes and keys are compared after trimming, so 'abc' and ' abc ' collide.
 */
export const createProductInputSchema = productBaseSchema
  .refine(({ minStock, maxStock }) => maxStock == null || maxStock >= minStock, {
    path: ['maxStock'],
    message: schemaText(formMessages.maxBelowMinStock),
  })
  .refine(
    ({ trackExpiry, initialStock = 0, expiryDate }) => !trackExpiry || initialStock <= 0 || expiryDate,
    {
      path: ['expiryDate'],
      message: schemaText(formMessages.openingStockWithoutExpiry),
    },
  )
  .refine(({ barcodes }) => barcodes.filter(({ isPrimary }) => isPrimary).length <= 1, {
    path: ['barcodes'],
    message: schemaText(formMessages.severalPrimaryBarcodes),
  })
  .refine(({ barcodes }) => allDiffer(barcodes.map(({ barcode }) => barcode)), {
    path: ['barcodes'],
    message: schemaText(formMessages.barcodeRepeated),
  })
  .refine(({ priceLevels }) => allDiffer(priceLevels.map(({ key }) => key)), {
    path: ['priceLevels'],
    message: schemaText(formMessages.priceLevelRepeated),
  })
/**
 * This is the type after parsing: fields with a default, such as `minStock` and `barcodes`, are
 * required in it, though a caller may leave them out of the request.
 */
export type CreateProductInput = z.infer<typeof createProductInputSchema>

/** The whole record, not a patch: a field left out takes its default, as on creation. */
export const updateProductInputSchema = productBaseSchema.extend({ productId: recordIdSchema })
/**
 * Extends the base and not the creation schema, so a stored product whose fields contradict each
 * other can still be changed. Adding a rule to the creation alone therefore has no effect on
 * changes.
 */
export type UpdateProductInput = z.infer<typeof updateProductInputSchema>

const namedRecordSchema = z.object({ id: recordIdSchema, name: z.string() })

const productBarcodeSummarySchema = z.object({
  id: recordIdSchema,
  barcode: z.string(),
  isPrimary: z.boolean(),
})
const productPriceLevelSummarySchema = z.object({
  id: recordIdSchema,
  key: z.string(),
  label: z.string(),
  price: z.number(),
})

/**
 * What is read back is held to looser rules than the input: texts have no length or pattern, and
 * the quantity on hand may be negative. A category or brand can be null, but a unit is required. A
 * record without a tax category, exemption code or kind is completed with 'S', null and 'sale'.
 */
const safeProductSummarySchema = z.object({
  id: recordIdSchema,
  sku: z.string(),
  name: z.string(),
  description: z.string().nullable(),
  category: namedRecordSchema.nullable(),
  brand: namedRecordSchema.nullable(),
  unit: namedRecordSchema.extend({ symbol: z.string() }),
  purchasePrice: z.number(),
  /** False if the selling price before VAT stands in for it. */
  hasPurchasePrice: z.boolean(),
  sellingPrice: z.number(),
  taxRate: z.number(),
  minStock: z.int(),
  maxStock: z.int().nullable(),
  trackExpiry: z.boolean(),
  isActive: z.boolean(),
  taxCategory: vatCategorySchema.default('S'),
  taxExemptionCode: z.string().nullable().default(null),
  itemKind: productItemKindSchema.default('sale'),
  hasImage: z.boolean(),
  imageMimeType: z.string().nullable(),
  barcodes: z.array(productBarcodeSummarySchema),
  priceLevels: z.array(productPriceLevelSummarySchema),
  nameAr: z.string().nullable(),
  nameEn: z.string().nullable(),
  supplierName: z.string().nullable(),
  quantityOnHand: z.int(),
  expiryDate: z.string().nullable(),
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
})
export type SafeProductSummary = z.infer<typeof safeProductSummarySchema>

const productListResultSchema = countedPageOf(safeProductSummarySchema)
export type ProductListResult = z.infer<typeof productListResultSchema>

/**
 * The image travels apart from the summary, which only tells whether there is one, so that lists
 * stay small. The channel may also answer null in place of this object.
 */
const productImageResultSchema = z.object({
  productId: recordIdSchema,
  mimeType: z.string(),
  data: z.string(),
})
export type ProductImageResult = z.infer<typeof productImageResultSchema>

/**
 * Creating, changing, disabling and enabling all answer with the full summary, so a caller can
 * replace its copy without reading again. The barcode search checks the length but not the barcode
 * pattern, so a scanned code with other characters is not refused by this schema. It also names
 * the service as the one that checks its request, so the service must do so.
 */
export const productsChannels = defineChannels({
  productsList: {
    channel: 'products:list',
    api: 'products.list',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    request: productListQuerySchema,
    result: productListResultSchema,
  },
  productsGet: {
    channel: 'products:get',
    api: 'products.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
  productsGetImage: {
    channel: 'products:get-image',
    api: 'products.getImage',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    result: productImageResultSchema.nullable(),
  },
  productsFindByBarcode: {
    channel: 'products:find-by-barcode',
    api: 'products.findByBarcode',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    result: safeProductSummarySchema.nullable(),
    request: trimmedText(3, 64, schemaText(formMessages.scannedCode)),
    requestCheckedBy: 'service',
  },
  productsCreate: {
    channel: 'products:create',
    api: 'products.create',
    does: 'writes',
    browsers: 'signed in',
    request: createProductInputSchema,
    result: safeProductSummarySchema,
  },
  productsUpdate: {
    channel: 'products:update',
    api: 'products.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateProductInputSchema,
    result: safeProductSummarySchema,
  },
  productsDisable: {
    channel: 'products:disable',
    api: 'products.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
  productsEnable: {
    channel: 'products:enable',
    api: 'products.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
})
