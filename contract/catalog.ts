import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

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
