import type { Handler } from '#main/runtime/index.ts'
import { importHandlers } from './import/handlers.ts'
import { modifierHandlers } from './modifiers/handlers.ts'
import { productHandlers } from './products/handlers.ts'
import { referenceHandlers } from './references/handlers.ts'
import type { Phase3Services } from './services.ts'

export const catalogHandlers = (services: Phase3Services): readonly Handler[] => [
  ...referenceHandlers(services),
  ...productHandlers(services.product),
  ...importHandlers(services.productImport),
  ...modifierHandlers(services.modifier),
]
