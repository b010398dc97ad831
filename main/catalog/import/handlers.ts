import type { Handler } from '#main/runtime/index.ts'
import type { ProductImportService } from './product-import-service.ts'

export const importHandlers = (_: ProductImportService): readonly Handler[] => []
