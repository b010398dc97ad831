import type { Handler } from '#main/runtime/index.ts'
import type { ProductService } from './product-service.ts'

export const productHandlers = (_: ProductService): readonly Handler[] => []
