/*
 * Carries the list, enable and disable flow for all three kinds, and gives the subclasses the
 * checks they call inside their own create and update transactions. A subclass supplies the entity
 * name, the repository and the mapper, and may override `checkDisabling` to refuse and
 * `recordReferenceChange` to write more. The usual order is to look up the record, check, write,
 * then record the change.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db, Tx } from '#main/runtime/index.ts'
import type { Reference, ReferenceListQuery, ReferenceRepository } from './reference-repository.ts'

export interface ReferenceChange {
  readonly actor: AuthenticatedUser
  readonly verb: 'create' | 'update' | 'enable' | 'disable'
  readonly oldValue?: object
  readonly newValue: object
}

/** The rules that units, brands and categories share. Their records are disabled, never deleted. */
export abstract class ReferenceService<Row extends Reference, Summary> {
  protected abstract readonly entity: 'Brand' | 'Category' | 'Unit'
  protected abstract readonly records: ReferenceRepository<Row>
  protected abstract readonly mapSafe: (record: Row, productCount: number) => Summary
  protected readonly db: Db

  constructor(db: Db) {
    this.db = db
  }

  list(query: ReferenceListQuery): Summary[] {
    return this.records.list(query).map(record => this.mapSafe(record, record.productCount))
  }

  setActive(id: string, isActive: boolean, actor: AuthenticatedUser): Summary {
    this.db.transaction(tx => {
      // Comes first, so an unknown id is refused as not found and the old state is known for the
      // audit record. A record already in the wanted state isn't skipped: enabling it again
      // records true to true.
      const before = this.existing(id)
      if (!isActive) this.checkDisabling(id)
      this.recordReferenceChange(tx, this.records.setActive(tx, id, isActive), {
        actor,
        verb: isActive ? 'enable' : 'disable',
        oldValue: { isActive: before.isActive },
        newValue: { isActive },
      })
    })
    return this.summaryOf(this.existing(id))
  }

  protected existing(id: string): Row {
    const record = this.records.findById(id)
    if (!record) throw notFound(catalogMessages.recordNotFound, { detail: this.#noun })
    return record
  }

  /**
   * The holder may be disabled and still blocks the name. On update, `exceptFor` lets a record
   * keep its own name.
   */
  protected refuseTakenName(name: string, exceptFor?: string): void {
    const holder = this.records.findByName(name)
    if (holder && holder.id !== exceptFor)
      throw refusal(catalogMessages.nameTaken, { detail: this.#noun, field: 'name' })
  }

  /** Refuses when the record has to stay active. */
  protected checkDisabling(_id: string): void {}

  /** Writes the audit record, in the transaction that makes the change. */
  protected recordReferenceChange(tx: Tx, record: Row, { verb, ...change }: ReferenceChange): void {
    recordChange(tx, {
      ...change,
      action: `${this.#noun}.${verb}`,
      entity: this.entity,
      entityId: record.id,
    })
  }

  protected summaryOf(record: Row): Summary {
    return this.mapSafe(record, this.records.countProducts(record.id))
  }

  /**
   * `Category` gives `category`, used in messages and in actions such as `category.update`.
   */
  get #noun() {
    return this.entity.toLowerCase() as Lowercase<typeof this.entity>
  }
}
