/*
 * Ties the shared reference repository to the brands table and to products.brandId, the column
 * that refers to it.
 */
import type { Reader } from '#main/runtime/index.ts'
import { brands, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Brand = typeof brands.$inferSelect

export class BrandRepository extends ReferenceRepository<Brand, typeof brands.$inferInsert> {
  constructor(db: Reader) {
    super(db, brands, products.brandId)
  }
}
