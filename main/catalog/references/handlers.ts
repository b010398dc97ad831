/*
 * Maps the request channels for categories, brands and units to calls on their services. Lists
 * pass only the query, while the writes also pass on the actor. Disabling and enabling share one
 * method, `setActive`, with false or true as the flag.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { CatalogServices } from '../services.ts'

/**
 * Takes just the three services it needs. Each `enable` channel is registered under the same
 * `.disable` key as its counterpart, so both directions stand or fall together.
 */
export const referenceHandlers = ({
  category,
  brand,
  unit,
}: Pick<CatalogServices, 'category' | 'brand' | 'unit'>): readonly Handler[] => [
  handler('categories:list', 'categories.read', query => category.list(query)),
  handler('categories:create', 'categories.create', (input, actor) => category.create(input, actor)),
  handler('categories:update', 'categories.update', (input, actor) => category.update(input, actor)),
  handler('categories:disable', 'categories.disable', (id, actor) => category.setActive(id, false, actor)),
  handler('categories:enable', 'categories.disable', (id, actor) => category.setActive(id, true, actor)),

  handler('brands:list', 'brands.read', query => brand.list(query)),
  handler('brands:create', 'brands.create', (input, actor) => brand.create(input, actor)),
  handler('brands:update', 'brands.update', (input, actor) => brand.update(input, actor)),
  handler('brands:disable', 'brands.disable', (id, actor) => brand.setActive(id, false, actor)),
  handler('brands:enable', 'brands.disable', (id, actor) => brand.setActive(id, true, actor)),

  handler('units:list', 'units.read', query => unit.list(query)),
  handler('units:create', 'units.create', (input, actor) => unit.create(input, actor)),
  handler('units:update', 'units.update', (input, actor) => unit.update(input, actor)),
  handler('units:disable', 'units.disable', (id, actor) => unit.setActive(id, false, actor)),
  handler('units:enable', 'units.disable', (id, actor) => unit.setActive(id, true, actor)),
]
