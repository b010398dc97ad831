/*
 * Edits the draft of an option group: its name, its kind of choice, whether it is required, and
 * its option rows. Nothing is kept here: each input hands the parent a new draft, copied from the
 * current one with one field replaced. The copy carries `group` along, which ties the draft to the
 * stored group that a save updates.
 */
import { MAX_MODIFIER_NAME_LENGTH } from '#contract/modifiers.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { type GroupDraft, shownName } from './group-draft.ts'
import { menuOptions } from './option-labels.ts'
import { OptionRows } from './option-rows.tsx'

interface GroupFieldsProps {
  readonly draft: GroupDraft
  readonly onChange: (draft: GroupDraft) => void
}

export function GroupFields({ draft, onChange }: GroupFieldsProps) {
  const t = useT()
  // Used twice: `shownName` picks the name to show by it, and an edit stores it beside the typed
  // text. A later switch of the screen's language therefore cannot move that text to the group's
  // other name.
  const direction = useDirection()
  return (
    <>
      <Field label={t(menuOptions.groupName)} isRequired>
        {control => (
          <LocaleTextInput
            {...control}
            placeholder={t(menuOptions.groupNameHint)}
            autoComplete="off"
            maxLength={MAX_MODIFIER_NAME_LENGTH}
            value={shownName(draft, direction)}
            onChange={event => onChange({ ...draft, typedName: { text: event.target.value, direction } })}
          />
        )}
      </Field>
      <div className="-my-2 flex flex-wrap gap-x-8 *:py-3">
        <Checkbox
          checked={draft.selectionType === 'single'}
          onCheckedChange={isSingle =>
            onChange({ ...draft, selectionType: isSingle ? 'single' : 'multiple' })
          }
        >
          {t(menuOptions.singleChoice)}
        </Checkbox>
        <Checkbox checked={draft.required} onCheckedChange={required => onChange({ ...draft, required })}>
          {t(menuOptions.required)}
        </Checkbox>
      </div>
      <OptionRows rows={draft.rows} onChange={rows => onChange({ ...draft, rows })} />
    </>
  )
}
