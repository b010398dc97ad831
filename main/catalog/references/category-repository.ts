import { eq } from 'drizzle-orm'
import { type Exact, mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { categories, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Category = typeof categories.$inferSelect
type NewCategory = typeof categories.$inferInsert

export class CategoryRepository extends ReferenceRepository<Category> {
  constructor(db: Reader) {
    super(db, categories, products.categoryId)
  }

  create<const Given extends NewCategory>(tx: Tx, category: Exact<Given, NewCategory>): Category {
    const row: NewCategory = category
    return tx.insert(categories).values(row).returning().get()
  }

  update<const Given extends Partial<Category>>(
    tx: Tx,
    id: string,
    changes: Exact<Given, Category>,
  ): Category {
    const row: Partial<Category> = changes
    return mustExist(tx.update(categories).set(row).where(eq(categories.id, id)).returning().get())
  }
}
