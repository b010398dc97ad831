import { eq } from 'drizzle-orm'
import { type Exact, mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { brands, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Brand = typeof brands.$inferSelect
type NewBrand = typeof brands.$inferInsert

export class BrandRepository extends ReferenceRepository<Brand> {
  constructor(db: Reader) {
    super(db, brands, products.brandId)
  }

  create<const Given extends NewBrand>(tx: Tx, brand: Exact<Given, NewBrand>): Brand {
    const row: NewBrand = brand
    return tx.insert(brands).values(row).returning().get()
  }

  update<const Given extends Partial<Brand>>(tx: Tx, id: string, changes: Exact<Given, Brand>): Brand {
    const row: Partial<Brand> = changes
    return mustExist(tx.update(brands).set(row).where(eq(brands.id, id)).returning().get())
  }
}
