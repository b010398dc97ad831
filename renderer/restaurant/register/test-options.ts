import type { ModifierGroupSummary, ProductModifierLink } from '#contract/modifiers.ts'

/** An active group of several choices, whose options cost 2 each; one whose name starts with "-" is off. */
export function linkTo(
  id: string,
  optionNames: readonly string[],
  rules: Partial<ModifierGroupSummary> = {},
): ProductModifierLink {
  const options = optionNames.map(name => ({
    id: name,
    groupId: id,
    name,
    nameAr: null,
    price: 2,
    sortOrder: 0,
    isActive: !name.startsWith('-'),
  }))
  const group: ModifierGroupSummary = {
    id,
    name: id,
    nameAr: null,
    sortOrder: 0,
    isActive: true,
    selectionType: 'multiple',
    required: false,
    maxSelect: null,
    options,
    ...rules,
  }
  return { productId: 'item', groupId: id, sortOrder: 0, group }
}
