import { eq } from 'drizzle-orm'
import { mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { brands, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Brand = typeof brands.$inferSelect

export class BrandRepository extends ReferenceRepository<Brand> {
  constructor(db: Reader) {
    super(db, brands, products.brandId)
  }

  create(tx: Tx, brand: typeof brands.$inferInsert): Brand {
    return tx.insert(brands).values(brand).returning().get()
  }

  update(tx: Tx, id: string, changes: Partial<Brand>): Brand {
    return mustExist(tx.update(brands).set(changes).where(eq(brands.id, id)).returning().get())
  }
}
