import type { Category } from './category-repository.ts'

/** The payload of a category's outbox event. */
export const buildCategoryPayload = ({ id, name, code, parentId, isActive }: Category) => ({
  id,
  name,
  code,
  parentId,
  isActive,
})
