import type { Category } from './category-repository.ts'

/** A category as the central server gets it. */
export const buildCategoryPayload = ({ id, name, code, parentId, isActive }: Category) => ({
  id,
  name,
  code,
  parentId,
  isActive,
})
