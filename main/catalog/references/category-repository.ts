/*
 * Binds the shared reference repository to the categories table, counting products by `categoryId`
 * and searching by name only.
 */
import type { Reader } from '#main/runtime/index.ts'
import { categories, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Category = typeof categories.$inferSelect

export class CategoryRepository extends ReferenceRepository<Category, typeof categories.$inferInsert> {
  constructor(db: Reader) {
    super(db, categories, products.categoryId)
  }
}
