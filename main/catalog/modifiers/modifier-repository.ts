/*
 * Stores modifier groups, their options and their links to products. Reads fetch the groups first,
 * then the options of all of them in one query, and join the two in memory. Writes run in the
 * caller's transaction and replace options or links as a whole, so that transaction is what keeps
 * a half-done replacement from being seen.
 */
import { eq, inArray, sql } from 'drizzle-orm'
import { type Exact, orNotFound, type Reader, type Tx } from '#main/runtime/index.ts'
import { modifierGroups, modifierOptions, productModifierGroups } from '../tables.ts'

type Group = typeof modifierGroups.$inferSelect
type Option = typeof modifierOptions.$inferSelect
type NewGroup = typeof modifierGroups.$inferInsert
type NewOption = Omit<typeof modifierOptions.$inferInsert, 'groupId'>

export interface ModifierGroup extends Group {
  readonly options: readonly Option[]
}

/** A modifier group with its position among a product's groups. */
interface ProductGroup {
  readonly productId: string
  readonly groupId: string
  readonly sortOrder: number
  readonly group: ModifierGroup
}

export class ModifierRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  listGroups(): ModifierGroup[] {
    // Groups with equal sortOrder go by name regardless of case, so "milk" comes before "Size";
    // seq settles equal names.
    const { sortOrder, name, seq } = modifierGroups
    const groups = this.#db
      .select()
      .from(modifierGroups)
      .orderBy(sortOrder, sql`${name} COLLATE NOCASE`, seq)
      .all()
    const options = this.#optionsOf(groups)
    return groups.map(group => withOptions(group, options))
  }

  getProductGroups(productId: string): ProductGroup[] {
    const { groupId, sortOrder } = productModifierGroups
    // Inactive groups are included here; the service filters them out.
    const links = this.#db
      .select({ productId: productModifierGroups.productId, groupId, sortOrder, group: modifierGroups })
      .from(productModifierGroups)
      .innerJoin(modifierGroups, eq(modifierGroups.id, groupId))
      .where(eq(productModifierGroups.productId, productId))
      .orderBy(sortOrder)
      .all()
    const options = this.#optionsOf(links.map(link => link.group))
    return links.map(link => ({ ...link, group: withOptions(link.group, options) }))
  }

  /** Creates a group, or updates the one with the id. Its options are always recreated, with new ids. */
  saveGroup<const Given extends NewGroup>(
    tx: Tx,
    id: string | null | undefined,
    group: Exact<Given, NewGroup>,
    options: readonly NewOption[],
  ): ModifierGroup {
    const fields: NewGroup = group
    // An id that matches no group is refused here, before any option is deleted.
    const saved = id
      ? orNotFound(tx.update(modifierGroups).set(fields).where(eq(modifierGroups.id, id)).returning().get())
      : tx.insert(modifierGroups).values(fields).returning().get()
    // An empty list of options therefore leaves the group with none.
    tx.delete(modifierOptions).where(eq(modifierOptions.groupId, saved.id)).run()
    const rows = options.map(option => ({ ...option, groupId: saved.id }))
    // Drizzle throws on an insert without values, hence the check.
    if (rows.length > 0) tx.insert(modifierOptions).values(rows).run()
    // Read back instead of reusing the rows, so the options come in sortOrder, not in the order
    // given.
    return withOptions(saved, this.#optionsOf([saved]))
  }

  /** Replaces the product's groups with these, in this order. */
  setProductGroups(tx: Tx, productId: string, groupIds: readonly string[]): void {
    tx.delete(productModifierGroups).where(eq(productModifierGroups.productId, productId)).run()
    // The index becomes the position: groups B, A are stored as B at 0 and A at 1.
    const links = groupIds.map((groupId, sortOrder) => ({ productId, groupId, sortOrder }))
    if (links.length > 0) tx.insert(productModifierGroups).values(links).run()
  }

  /** The options of all these groups, by the id of their group. */
  #optionsOf(groups: readonly Group[]): Map<string, Option[]> {
    const { groupId, sortOrder, seq } = modifierOptions
    const ids = groups.map(group => group.id)
    const options = this.#db
      .select()
      .from(modifierOptions)
      .where(inArray(groupId, ids))
      .orderBy(sortOrder, seq)
      .all()
    // A group without options gets no entry in this map; withOptions turns that into an empty
    // list.
    return Map.groupBy(options, option => option.groupId)
  }
}

const withOptions = (group: Group, options: ReadonlyMap<string, Option[]>): ModifierGroup => ({
  ...group,
  options: options.get(group.id) ?? [],
})
