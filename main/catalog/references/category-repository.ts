import { eq } from 'drizzle-orm'
import { mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { categories, products } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Category = typeof categories.$inferSelect

export class CategoryRepository extends ReferenceRepository<Category> {
  constructor(db: Reader) {
    super(db, categories, products.categoryId)
  }

  create(tx: Tx, category: typeof categories.$inferInsert): Category {
    return tx.insert(categories).values(category).returning().get()
  }

  update(tx: Tx, id: string, changes: Partial<Category>): Category {
    return mustExist(tx.update(categories).set(changes).where(eq(categories.id, id)).returning().get())
  }
}
