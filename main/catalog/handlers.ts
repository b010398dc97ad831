/*
 * Joins the handlers for references, products, imports and modifiers into one flat list; the
 * reference handlers get all the catalog services, the other groups just their own one.
 */
import type { Handler } from '#main/runtime/index.ts'
import { importHandlers } from './import/handlers.ts'
import { modifierHandlers } from './modifiers/handlers.ts'
import { productHandlers } from './products/handlers.ts'
import { referenceHandlers } from './references/handlers.ts'
import type { CatalogServices } from './services.ts'

export const catalogHandlers = (services: CatalogServices): readonly Handler[] => [
  ...referenceHandlers(services),
  ...productHandlers(services.product),
  ...importHandlers(services.productImport),
  ...modifierHandlers(services.modifier),
]
