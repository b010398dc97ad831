/*
 * Defines the calls for the three lists that products are sorted by: categories, brands and units.
 * Each has the same five calls, to list, create, update, disable and enable, and every write
 * answers with the record in the shape the list uses. There is no call to delete; a record is
 * switched off and on instead, which shows in its isActive field. Update schemas are built from
 * the create ones, so a rule on a field holds for both.
 */
import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { countSchema, searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { nameSchema, productStatusFilterSchema } from './products.ts'
import { trimmedText } from './shared-fields.ts'

/**
 * An empty query asks for everything: the search becomes an empty text and the status "all". There
 * are no paging fields, and the results below are plain arrays.
 */
const listQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('all'),
})
/**
 * The three queries are the same schema under three names. A filter added to the shared one
 * reaches all of them; for a filter of one list alone, extend that list's schema.
 */
const categoryListQuerySchema = listQuerySchema
export type CategoryListQuery = z.infer<typeof categoryListQuerySchema>
const brandListQuerySchema = listQuerySchema
export type BrandListQuery = z.infer<typeof brandListQuerySchema>
const unitListQuerySchema = listQuerySchema
export type UnitListQuery = z.infer<typeof unitListQuerySchema>

/**
 * Code and parent may be missing or null, and the schema keeps the two apart. A code of " AB-1 "
 * is passed on as "AB-1", while an empty or blank one is refused: a category without a code sends
 * null or leaves the field out.
 */
export const createCategoryInputSchema = z.object({
  name: nameSchema,
  code: z
    .string()
    .trim()
    .min(1)
    .max(32)
    .regex(/^[A-Za-z0-9_-]+$/)
    .nullish(),
  parentId: recordIdSchema.nullish(),
})
export type CreateCategoryInput = z.infer<typeof createCategoryInputSchema>
/**
 * An update is not partial: the name is required again beside the id, as on creation.
 */
const updateCategoryInputSchema = createCategoryInputSchema.extend({ categoryId: recordIdSchema })
export type UpdateCategoryInput = z.infer<typeof updateCategoryInputSchema>

const createBrandInputSchema = z.object({ name: nameSchema })
export type CreateBrandInput = z.infer<typeof createBrandInputSchema>
const updateBrandInputSchema = createBrandInputSchema.extend({ brandId: recordIdSchema })
export type UpdateBrandInput = z.infer<typeof updateBrandInputSchema>

/**
 * A symbol has 1 to 16 characters out of ASCII letters, digits and % . / -, so "kg", "%" and "m/s"
 * pass, while "m²", an Arabic symbol or one with a space inside does not. Both checks give the
 * same message, so a form shows one text whichever fails.
 */
const createUnitInputSchema = z.object({
  name: nameSchema,
  symbol: trimmedText(1, 16, schemaText(formMessages.unitSymbol)).regex(
    /^[A-Za-z0-9%./-]+$/,
    schemaText(formMessages.unitSymbol),
  ),
})
export type CreateUnitInput = z.infer<typeof createUnitInputSchema>
/**
 * As with categories, both the name and the symbol must be sent again, even if only one of them
 * changes.
 */
const updateUnitInputSchema = createUnitInputSchema.extend({ unitId: recordIdSchema })
export type UpdateUnitInput = z.infer<typeof updateUnitInputSchema>

/**
 * The name is a plain string in results: the rules for new names are not applied to stored ones,
 * so a stricter rule later would not make a whole list invalid.
 */
const nameFields = { id: recordIdSchema, name: z.string() }
/**
 * Spread into all three summaries, so a field added here must be supplied for categories, brands
 * and units alike.
 */
const useFields = {
  isActive: z.boolean(),
  productCount: countSchema,
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
}

/**
 * Unlike on input, code and parentId must be present here: none is written as null, and a missing
 * field is refused.
 */
const safeCategorySummarySchema = z.object({
  ...nameFields,
  code: z.string().nullable(),
  parentId: recordIdSchema.nullable(),
  ...useFields,
})
export type SafeCategorySummary = z.infer<typeof safeCategorySummarySchema>

const safeBrandSummarySchema = z.object({ ...nameFields, ...useFields })
export type SafeBrandSummary = z.infer<typeof safeBrandSummarySchema>

const safeUnitSummarySchema = z.object({ ...nameFields, symbol: z.string(), ...useFields })
export type SafeUnitSummary = z.infer<typeof safeUnitSummarySchema>

/**
 * Disable and enable take a bare id rather than an object, and are marked as checked by the
 * service. The other calls with a request leave that mark out. All are open to signed-in browsers.
 */
export const catalogChannels = defineChannels({
  categoriesList: {
    channel: 'categories:list',
    api: 'categories.list',
    does: 'reads',
    browsers: 'signed in',
    request: categoryListQuerySchema,
    result: z.array(safeCategorySummarySchema),
  },
  categoriesCreate: {
    channel: 'categories:create',
    api: 'categories.create',
    does: 'writes',
    browsers: 'signed in',
    request: createCategoryInputSchema,
    result: safeCategorySummarySchema,
  },
  categoriesUpdate: {
    channel: 'categories:update',
    api: 'categories.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateCategoryInputSchema,
    result: safeCategorySummarySchema,
  },
  categoriesDisable: {
    channel: 'categories:disable',
    api: 'categories.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCategorySummarySchema,
  },
  categoriesEnable: {
    channel: 'categories:enable',
    api: 'categories.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCategorySummarySchema,
  },
  brandsList: {
    channel: 'brands:list',
    api: 'brands.list',
    does: 'reads',
    browsers: 'signed in',
    request: brandListQuerySchema,
    result: z.array(safeBrandSummarySchema),
  },
  brandsCreate: {
    channel: 'brands:create',
    api: 'brands.create',
    does: 'writes',
    browsers: 'signed in',
    request: createBrandInputSchema,
    result: safeBrandSummarySchema,
  },
  brandsUpdate: {
    channel: 'brands:update',
    api: 'brands.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateBrandInputSchema,
    result: safeBrandSummarySchema,
  },
  brandsDisable: {
    channel: 'brands:disable',
    api: 'brands.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeBrandSummarySchema,
  },
  brandsEnable: {
    channel: 'brands:enable',
    api: 'brands.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeBrandSummarySchema,
  },
  unitsList: {
    channel: 'units:list',
    api: 'units.list',
    does: 'reads',
    browsers: 'signed in',
    request: unitListQuerySchema,
    result: z.array(safeUnitSummarySchema),
  },
  unitsCreate: {
    channel: 'units:create',
    api: 'units.create',
    does: 'writes',
    browsers: 'signed in',
    request: createUnitInputSchema,
    result: safeUnitSummarySchema,
  },
  unitsUpdate: {
    channel: 'units:update',
    api: 'units.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateUnitInputSchema,
    result: safeUnitSummarySchema,
  },
  unitsDisable: {
    channel: 'units:disable',
    api: 'units.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeUnitSummarySchema,
  },
  unitsEnable: {
    channel: 'units:enable',
    api: 'units.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeUnitSummarySchema,
  },
})
