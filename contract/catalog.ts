import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { countSchema, searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { nameSchema, productStatusFilterSchema } from './products.ts'
import { trimmedText } from './shared-fields.ts'

const listQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('all'),
})
const categoryListQuerySchema = listQuerySchema
export type CategoryListQuery = z.infer<typeof categoryListQuerySchema>
const brandListQuerySchema = listQuerySchema
export type BrandListQuery = z.infer<typeof brandListQuerySchema>
const unitListQuerySchema = listQuerySchema
export type UnitListQuery = z.infer<typeof unitListQuerySchema>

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
const updateCategoryInputSchema = createCategoryInputSchema.extend({ categoryId: recordIdSchema })
export type UpdateCategoryInput = z.infer<typeof updateCategoryInputSchema>

const createBrandInputSchema = z.object({ name: nameSchema })
export type CreateBrandInput = z.infer<typeof createBrandInputSchema>
const updateBrandInputSchema = createBrandInputSchema.extend({ brandId: recordIdSchema })
export type UpdateBrandInput = z.infer<typeof updateBrandInputSchema>

const createUnitInputSchema = z.object({
  name: nameSchema,
  symbol: trimmedText(1, 16, formMessages.unitSymbol.en).regex(
    /^[A-Za-z0-9%./-]+$/,
    formMessages.unitSymbol.en,
  ),
})
export type CreateUnitInput = z.infer<typeof createUnitInputSchema>
const updateUnitInputSchema = createUnitInputSchema.extend({ unitId: recordIdSchema })
export type UpdateUnitInput = z.infer<typeof updateUnitInputSchema>

const nameFields = { id: recordIdSchema, name: z.string() }
const useFields = {
  isActive: z.boolean(),
  productCount: countSchema,
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
}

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

export const catalogChannels = defineChannels({
  categoriesList: {
    channel: 'categories:list',
    api: 'categories.list',
    request: categoryListQuerySchema,
    result: z.array(safeCategorySummarySchema),
  },
  categoriesCreate: {
    channel: 'categories:create',
    api: 'categories.create',
    request: createCategoryInputSchema,
    result: safeCategorySummarySchema,
  },
  categoriesUpdate: {
    channel: 'categories:update',
    api: 'categories.update',
    request: updateCategoryInputSchema,
    result: safeCategorySummarySchema,
  },
  categoriesDisable: {
    channel: 'categories:disable',
    api: 'categories.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCategorySummarySchema,
  },
  categoriesEnable: {
    channel: 'categories:enable',
    api: 'categories.enable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCategorySummarySchema,
  },
  brandsList: {
    channel: 'brands:list',
    api: 'brands.list',
    request: brandListQuerySchema,
    result: z.array(safeBrandSummarySchema),
  },
  brandsCreate: {
    channel: 'brands:create',
    api: 'brands.create',
    request: createBrandInputSchema,
    result: safeBrandSummarySchema,
  },
  brandsUpdate: {
    channel: 'brands:update',
    api: 'brands.update',
    request: updateBrandInputSchema,
    result: safeBrandSummarySchema,
  },
  brandsDisable: {
    channel: 'brands:disable',
    api: 'brands.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeBrandSummarySchema,
  },
  brandsEnable: {
    channel: 'brands:enable',
    api: 'brands.enable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeBrandSummarySchema,
  },
  unitsList: {
    channel: 'units:list',
    api: 'units.list',
    request: unitListQuerySchema,
    result: z.array(safeUnitSummarySchema),
  },
  unitsCreate: {
    channel: 'units:create',
    api: 'units.create',
    request: createUnitInputSchema,
    result: safeUnitSummarySchema,
  },
  unitsUpdate: {
    channel: 'units:update',
    api: 'units.update',
    request: updateUnitInputSchema,
    result: safeUnitSummarySchema,
  },
  unitsDisable: {
    channel: 'units:disable',
    api: 'units.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeUnitSummarySchema,
  },
  unitsEnable: {
    channel: 'units:enable',
    api: 'units.enable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeUnitSummarySchema,
  },
})
