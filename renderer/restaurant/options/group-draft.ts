import { resolveProductDisplayName } from '#common/product-display-name.ts'
import { refusal } from '#contract/domain-error.ts'
import type {
  ModifierGroupSummary,
  ModifierOptionInput,
  ModifierSelectionType,
  SaveModifierGroupInput,
} from '#contract/modifiers.ts'
import { amountOutOfRange, isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import type { Direction } from '#renderer/ui/language.ts'

export interface OptionRow extends Omit<ModifierOptionInput, 'price' | 'sortOrder'> {
  /** Tells the rows apart while they are added and removed. */
  readonly key: number
  readonly price: string
}

interface TypedName {
  readonly text: string
  /** The screen's direction at the time: it decides which of the group's two names was edited. */
  readonly direction: Direction
}

/** What the editor holds of an option group. */
export interface GroupDraft {
  /** Absent for a new group. */
  readonly group?: ModifierGroupSummary
  /** Absent until the name is edited. */
  readonly typedName?: TypedName
  readonly selectionType: ModifierSelectionType
  readonly required: boolean
  readonly rows: readonly OptionRow[]
}

export function withEmptyRow(rows: readonly OptionRow[]): OptionRow[] {
  const key = (rows.at(-1)?.key ?? -1) + 1
  return [...rows, { key, name: '', price: '', isActive: true }]
}

export const NEW_GROUP: GroupDraft = { selectionType: 'multiple', required: false, rows: withEmptyRow([]) }

export const draftOf = (group: ModifierGroupSummary): GroupDraft => ({
  group,
  selectionType: group.selectionType,
  required: group.required,
  rows: group.options.map(({ id, name, nameAr, price, isActive }, key) => ({
    key,
    optionId: id,
    name,
    nameAr: nameAr ?? undefined,
    price: price ? String(price) : '',
    isActive,
  })),
})

/** What the user has changed since the group was opened, over the group as it is stored by now. */
export const draftOver = (
  sent: readonly GroupDraft[],
  entered: GroupDraft,
  stored: ModifierGroupSummary,
): GroupDraft => ({
  ...draftOf(stored),
  ...(entered.group && changedFields(draftOf(entered.group), sent, entered)),
})

export const shownName = ({ group, typedName }: GroupDraft, direction: Direction): string =>
  typedName?.text ?? (group ? resolveProductDisplayName(group, direction) : '')

/** A save replaces the whole group, so what the editor doesn't show is sent back unchanged. */
export function groupRequest(draft: GroupDraft): SaveModifierGroupInput {
  const { group, selectionType, required, rows } = draft
  return {
    groupId: group?.id,
    ...namesOf(draft),
    selectionType,
    required,
    maxSelect: group?.maxSelect,
    sortOrder: group?.sortOrder ?? 0,
    isActive: group?.isActive ?? true,
    options: rows
      .filter(row => row.name.trim())
      .map(({ optionId, name, nameAr, price, isActive }, sortOrder) => ({
        optionId,
        name: name.trim(),
        nameAr,
        price: extraPrice(price),
        sortOrder,
        isActive,
      })),
  }
}

function extraPrice(text: string): number {
  const price = parseDecimalInput(text)
  if (!isAmountInRange(price)) throw refusal(amountOutOfRange)
  return price
}

/** The editor's one name field changes the name that it showed; a name in the other language is kept. */
function namesOf({ group, typedName }: GroupDraft): Pick<SaveModifierGroupInput, 'name' | 'nameAr'> {
  const names = { name: group?.name ?? '', nameAr: group?.nameAr ?? undefined }
  if (!typedName) return names
  const text = typedName.text.trim()
  return names.nameAr && typedName.direction === 'rtl' ? { ...names, nameAr: text } : { ...names, name: text }
}
