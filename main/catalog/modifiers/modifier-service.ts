import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  ModifierGroupSummary,
  ModifierOptionInput,
  ProductModifierLink,
  SaveModifierGroupInput,
  SetProductModifierGroupsInput,
} from '#contract/modifiers.ts'
import { recordChange } from '#main/access/index.ts'
import type { Db, Handled } from '#main/runtime/index.ts'
import { ModifierRepository } from './modifier-repository.ts'
import { mapGroupSummary } from './modifier-summary.ts'

// an option gets a new id at each change
type OptionRequest = Handled<
  ModifierOptionInput,
  'optionId' | 'name' | 'nameAr' | 'price' | 'sortOrder' | 'isActive'
>

/** The choices that a café offers with its products. The register applies the selection rules kept here. */
export class ModifierService {
  readonly #db: Db
  readonly #modifiers: ModifierRepository

  constructor(db: Db) {
    this.#db = db
    this.#modifiers = new ModifierRepository(db)
  }

  listGroups(): ModifierGroupSummary[] {
    return this.#modifiers.listGroups().map(mapGroupSummary)
  }

  /** The groups on offer with the product. One that is inactive stays linked, but isn't offered. */
  getProductModifiers(productId: string): ProductModifierLink[] {
    return this.#modifiers
      .getProductGroups(productId)
      .filter(({ group }) => group.isActive)
      .map(link => ({ ...link, group: mapGroupSummary(link.group) }))
  }

  saveGroup(input: SaveModifierGroupInput, actor: AuthenticatedUser): ModifierGroupSummary {
    const { groupId, options, ...fields } = input
    return this.#db.transaction(tx => {
      const group = this.#modifiers.saveGroup(
        tx,
        groupId,
        { ...fields, nameAr: fields.nameAr || null, maxSelect: fields.maxSelect ?? null },
        options.map(({ optionId, price, ...option }: OptionRequest) => ({
          ...option,
          nameAr: option.nameAr || null,
          priceCents: toCents(price),
        })),
      )
      recordChange(tx, {
        actor,
        action: 'modifier-group.save',
        entity: 'ModifierGroup',
        entityId: group.id,
        newValue: { name: group.name },
      })
      return mapGroupSummary(group)
    })
  }

  /** A group that is named twice keeps its first place. */
  setProductGroups(input: SetProductModifierGroupsInput, actor: AuthenticatedUser): void {
    const groupIds = [...new Set(input.groupIds)]
    this.#db.transaction(tx => {
      this.#modifiers.setProductGroups(tx, input.productId, groupIds)
      recordChange(tx, {
        actor,
        action: 'product-modifiers.set',
        entity: 'Product',
        entityId: input.productId,
        newValue: { groupIds },
      })
    })
  }
}
