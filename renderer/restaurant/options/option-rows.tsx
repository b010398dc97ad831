/*
 * Edits the option rows of a group: their names, extra prices, removal and the adding of an empty
 * row. The rows belong to the parent, and a change passes a new array to `onChange` without
 * altering the old one. A price stays text while it is typed; one out of range is only marked
 * here, and `groupRequest` refuses it on save. A row with a blank name may stay on screen, since
 * `groupRequest` leaves it out.
 */
import { Plus, Trash2 } from 'lucide-react'
import { MAX_MODIFIER_NAME_LENGTH } from '#contract/modifiers.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { Button } from '#renderer/ui/button.tsx'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { type OptionRow, withEmptyRow } from './group-draft.ts'
import { menuOptions } from './option-labels.ts'

interface OptionRowsProps {
  readonly rows: readonly OptionRow[]
  readonly onChange: (rows: readonly OptionRow[]) => void
}

/** A group's options, each with its name and extra price. */
export function OptionRows({ rows, onChange }: OptionRowsProps) {
  const t = useT()
  // Matches by `key`, because `changed` is a copy and a new option has no id yet. The delete
  // button holds the original row and can compare by identity. Keys do not shift when a row goes:
  // after deleting 1 from 0, 1, 2 the rows keep 0 and 2, and the next new row gets 3, so React
  // keeps each input with its own row.
  const change = (changed: OptionRow) => onChange(rows.map(row => (row.key === changed.key ? changed : row)))
  return (
    <fieldset className="flex min-w-0 flex-col gap-2">
      <legend className="mb-1.5 font-medium">{t(menuOptions.options)}</legend>
      {rows.map((row, index) => (
        <fieldset
          key={row.key}
          aria-label={`${t(menuOptions.option)} ${index + 1}`}
          className="grid min-w-0 grid-cols-[1fr_7rem_auto] gap-2"
        >
          <LocaleTextInput
            aria-label={t(menuOptions.optionName)}
            placeholder={t(menuOptions.optionName)}
            autoComplete="off"
            maxLength={MAX_MODIFIER_NAME_LENGTH}
            value={row.name}
            onChange={event => change({ ...row, name: event.target.value })}
          />
          <Input
            type="number"
            aria-label={t(menuOptions.extraPrice)}
            aria-invalid={!isAmountInRange(parseDecimalInput(row.price)) || undefined}
            placeholder="+0"
            autoComplete="off"
            value={row.price}
            onChange={event => change({ ...row, price: event.target.value })}
          />
          <IconButton
            label={t(menuOptions.deleteOption)}
            onClick={() => onChange(rows.filter(other => other !== row))}
          >
            <Trash2 />
          </IconButton>
        </fieldset>
      ))}
      <Button className="self-start" onClick={() => onChange(withEmptyRow(rows))}>
        <Plus />
        {t(menuOptions.option)}
      </Button>
    </fieldset>
  )
}
