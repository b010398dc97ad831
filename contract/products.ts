import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const productsChannels = defineChannels({
  productsList: {
    channel: 'products:list',
    api: 'products.list',
    request: productListQuerySchema,
    result: productListResultSchema,
  },
  productsGet: {
    channel: 'products:get',
    api: 'products.get',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
  productsGetImage: {
    channel: 'products:get-image',
    api: 'products.getImage',
    request: recordIdSchema,
    result: productImageResultSchema.nullable(),
  },
  productsFindByBarcode: {
    channel: 'products:find-by-barcode',
    api: 'products.findByBarcode',
    result: safeProductSummarySchema.nullable(),
    request: z.string().trim().min(3).max(64),
    requestCheckedBy: 'service',
  },
  productsCreate: {
    channel: 'products:create',
    api: 'products.create',
    request: createProductInputSchema,
    result: safeProductSummarySchema,
  },
  productsUpdate: {
    channel: 'products:update',
    api: 'products.update',
    request: updateProductInputSchema,
    result: safeProductSummarySchema,
  },
  productsDisable: {
    channel: 'products:disable',
    api: 'products.disable',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
  productsEnable: {
    channel: 'products:enable',
    api: 'products.enable',
    request: recordIdSchema,
    result: safeProductSummarySchema,
  },
  productsImport: {
    channel: 'products:import',
    api: 'products.importCsv',
    request: productImportInputSchema,
    result: productImportResultSchema,
  },
  productsImportPreview: {
    channel: 'products:import-preview',
    api: 'products.previewImport',
    request: productImportPreviewInputSchema,
    result: productImportPreviewResultSchema,
  },
  productsImportExecute: {
    channel: 'products:import-execute',
    api: 'products.executeImport',
    request: productImportExecuteInputSchema,
    result: productImportExecuteResultSchema,
  },
  productsImportProgress: {
    channel: 'products:import-progress',
    api: 'products.onImportProgress',
    push: true,
  },
  productsImportTemplate: {
    channel: 'products:import-template',
    api: 'products.downloadImportTemplate',
    result: productExportResultSchema,
    request: productImportTemplateInputSchema,
    absent: { format: 'xlsx' },
  },
  productsExport: {
    channel: 'products:export',
    api: 'products.exportProducts',
    request: productExportQuerySchema,
    result: productExportResultSchema,
  },
})
