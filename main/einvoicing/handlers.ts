import type { Handler } from '#main/runtime/index.ts'
import type { EInvoicingServices } from './services.ts'

export const eInvoicingHandlers = (_services: EInvoicingServices): readonly Handler[] => []
