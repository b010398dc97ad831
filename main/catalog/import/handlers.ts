import { type Handler, handler } from '#main/runtime/index.ts'
import type { ProductImportService } from './product-import-service.ts'

export const importHandlers = (productImport: ProductImportService): readonly Handler[] => [
  handler('products:import', 'products.import', (input, actor) => productImport.importCsv(input, actor)),
  handler('products:import-preview', 'products.import', input => productImport.preview(input)),
  handler('products:import-execute', 'products.import', (input, actor, push) =>
    productImport.execute(input, actor, progress => push('products:import-progress', progress)),
  ),
  handler('products:import-template', 'none', ({ format }) => productImport.buildTemplate(format)),
  handler('products:export', 'products.export', query => productImport.export(query)),
]
