import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ModifierGroupSummary, ProductModifierLink } from '#contract/modifiers.ts'
import type { ChosenOption } from '#renderer/sales/cart/cart-line.ts'
import type { Direction } from '#renderer/ui/language.ts'

export type OptionGroups = readonly ModifierGroupSummary[]

/** The chosen option ids by group id; groups and options stand in the order in which they were chosen. */
export type Selection = ReadonlyMap<string, readonly string[]>

/** The active groups that have something to choose, each with its active options only. */
export const usableGroups = (links: readonly ProductModifierLink[]): OptionGroups =>
  links
    .map(({ group }) => ({ ...group, options: group.options.filter(({ isActive }) => isActive) }))
    .filter(({ isActive, options }) => isActive && options.length > 0)

/** A required single choice starts on its first option. */
export const openingSelection = (groups: OptionGroups): Selection =>
  new Map(
    groups
      .filter(({ selectionType }) => selectionType === 'single')
      .map(({ id, required, options: [first] }) => [id, required && first ? [first.id] : []]),
  )

/** Whether a group of several choices takes no more. */
export const isFull = ({ id, selectionType, maxSelect }: ModifierGroupSummary, selection: Selection) =>
  selectionType === 'multiple' && maxSelect !== null && (selection.get(id)?.length ?? 0) >= maxSelect

export function afterTap(selection: Selection, group: ModifierGroupSummary, optionId: string): Selection {
  const holding = (optionIds: readonly string[]) => new Map(selection).set(group.id, optionIds)
  if (group.selectionType === 'single') return holding([optionId])
  const chosen = selection.get(group.id) ?? []
  if (chosen.includes(optionId)) return holding(chosen.filter(id => id !== optionId))
  return isFull(group, selection) ? selection : holding([...chosen, optionId])
}

export const missingGroups = (groups: OptionGroups, selection: Selection): OptionGroups =>
  groups.filter(({ id, required }) => required && !selection.get(id)?.length)

export function chosenOptions(
  groups: OptionGroups,
  selection: Selection,
  direction: Direction,
): ChosenOption[] {
  const offered = groups.flatMap(({ options }) => options)
  return [...selection.values()]
    .flat()
    .flatMap(optionId => offered.find(({ id }) => id === optionId) ?? [])
    .map(option => ({
      optionId: option.id,
      name: resolveProductDisplayName(option, direction),
      quantity: 1,
      unitPrice: option.price,
    }))
}
