/*
 * Creates and updates categories, on top of the listing, enabling and disabling it inherits. Each
 * write runs its checks, the row change, the audit record and the outbox event in one transaction,
 * so a throw at a late step undoes the earlier ones. The answer is a summary that includes the
 * product count.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateCategoryInput, SafeCategorySummary, UpdateCategoryInput } from '#contract/catalog.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import { enqueueSyncEvent, type Tx } from '#main/runtime/index.ts'
import { type Category, CategoryRepository } from './category-repository.ts'
import { type ReferenceChange, ReferenceService } from './reference-service.ts'
import { mapSafeCategory } from './safe-references.ts'

export class CategoryService extends ReferenceService<Category, SafeCategorySummary> {
  protected readonly entity = 'Category'
  /**
   * Field initializers run after the base constructor, so `this.db` is already set here.
   */
  protected readonly records = new CategoryRepository(this.db)
  protected readonly mapSafe = mapSafeCategory

  create(input: CreateCategoryInput, actor: AuthenticatedUser): SafeCategorySummary {
    const { name, code = null, parentId } = input
    return this.db.transaction(tx => {
      this.refuseTakenName(name)
      if (parentId && !this.records.findById(parentId)?.isActive)
        throw notFound(catalogMessages.parentCategoryNotFound)
      const category = this.records.create(tx, input)
      this.recordReferenceChange(tx, category, { actor, verb: 'create', newValue: { name, code } })
      return this.summaryOf(category)
    })
  }

  /** A code or parent that isn't given is cleared. The parent may be disabled by now. */
  update(input: UpdateCategoryInput, actor: AuthenticatedUser): SafeCategorySummary {
    const { categoryId, code = null, parentId = null, ...fields } = input
    const { name } = fields
    return this.db.transaction(tx => {
      // Read before the update, because the audit record needs the old name.
      const before = this.existing(categoryId)
      // The category's own id is passed, so saving it under its present name isn't refused.
      this.refuseTakenName(name, categoryId)
      // Checked before the lookup below, which would find the category itself and accept it.
      if (parentId === categoryId) throw refusal(catalogMessages.categoryInItself, { field: 'parentId' })
      if (parentId && !this.records.findById(parentId)) throw notFound()
      const category = this.records.update(tx, categoryId, { ...fields, code, parentId })
      this.recordReferenceChange(tx, category, {
        actor,
        verb: 'update',
        oldValue: { name: before.name },
        newValue: { name },
      })
      return this.summaryOf(category)
    })
  }

  /** Also writes an outbox event. */
  protected override recordReferenceChange(tx: Tx, category: Category, change: ReferenceChange): void {
    super.recordReferenceChange(tx, category, change)
    const { id, name, code, parentId, isActive } = category
    // Creating gives `created`; updating, enabling and disabling all give `updated`, so a disabled
    // category is recognized by `isActive: false` in the payload.
    enqueueSyncEvent(tx, {
      entityType: 'category',
      entityId: id,
      operation: change.verb === 'create' ? 'created' : 'updated',
      payload: { id, name, code, parentId, isActive },
    })
  }
}
