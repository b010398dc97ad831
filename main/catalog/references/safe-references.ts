/*
 * Turns stored rows into the summaries sent to callers. `sharedFields` picks the common fields by
 * name, and the category and unit mappers add their own, so a new table column stays out of an
 * answer until it is listed here. The product count is passed in, because the row doesn't hold it.
 */
import type { SafeBrandSummary, SafeCategorySummary, SafeUnitSummary } from '#contract/catalog.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { Brand } from './brand-repository.ts'
import type { Category } from './category-repository.ts'
import type { Reference } from './reference-repository.ts'
import type { Unit } from './unit-repository.ts'

const sharedFields = ({ id, name, isActive, createdAt, updatedAt }: Reference, productCount: number) => ({
  id,
  name,
  isActive,
  productCount,
  createdAt,
  updatedAt,
})

export const mapSafeBrand = (brand: Brand, productCount: number): WholeAnswer<SafeBrandSummary> =>
  sharedFields(brand, productCount)

export const mapSafeCategory = (
  category: Category,
  productCount: number,
): WholeAnswer<SafeCategorySummary> => ({
  ...sharedFields(category, productCount),
  code: category.code,
  parentId: category.parentId,
})

export const mapSafeUnit = (unit: Unit, productCount: number): WholeAnswer<SafeUnitSummary> => ({
  ...sharedFields(unit, productCount),
  symbol: unit.symbol,
})
