import { fromCents } from '#common/decimal.ts'
import type { ModifierGroupSummary } from '#contract/modifiers.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { ModifierGroup } from './modifier-repository.ts'

/** The group as screens get it, with its inactive options. */
export const mapGroupSummary = (group: ModifierGroup): WholeAnswer<ModifierGroupSummary> => ({
  id: group.id,
  name: group.name,
  nameAr: group.nameAr,
  selectionType: group.selectionType,
  required: group.required,
  maxSelect: group.maxSelect,
  sortOrder: group.sortOrder,
  isActive: group.isActive,
  options: group.options.map(option => ({
    id: option.id,
    groupId: option.groupId,
    name: option.name,
    nameAr: option.nameAr,
    price: fromCents(option.priceCents),
    sortOrder: option.sortOrder,
    isActive: option.isActive,
  })),
})
