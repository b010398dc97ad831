/*
 * Renders one line of a manual entry as a list item with its fields and a remove button. It holds
 * no state: each change goes up as the line's key and the edited fields, and the new text comes
 * back through the line prop. Amounts stay as typed while the field has focus and get their
 * decimals when it is left.
 */
import { Trash2 } from 'lucide-react'
import { memo } from 'react'
import { FormLineGrid } from '#renderer/ui/form-line-grid.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { type Option, Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import { AmountInput } from './amount-input.tsx'
import { type EntryLine, withDecimals } from './entry-draft.ts'

/**
 * Six tracks: account, memo, debit, credit, cost centre and remove button. The header and the
 * totals of EntryLines use the same string, so a change here must also fit their col-span-2 cells.
 */
export const ENTRY_COLUMNS = 'minmax(0, 6fr) minmax(0, 4fr) 7.5rem 7.5rem minmax(0, 3fr) 2rem'

/** A long name makes the field higher. */
const WRAPPING = 'h-auto! min-h-9 py-1 whitespace-normal wrap-anywhere [&::picker-icon]:shrink-0'

/**
 * Built from the key, not the position, so it stays the same when an earlier line is removed.
 * EntryLines uses it to focus a line just added.
 */
export const accountFieldId = (line: EntryLine): string => `entry-line-${line.key}`

interface EntryLineRowProps {
  readonly line: EntryLine
  readonly accountOptions: readonly Option<string>[]
  readonly centerOptions: readonly Option<string>[]
  readonly canRemove: boolean
  /**
   * Takes the key, so that one unchanging function can serve the rows and memo can skip those
   * whose line is the same object.
   */
  readonly onEdit: (key: number, edit: Partial<EntryLine>) => void
  readonly onRemove: (key: number) => void
}

/** Memoized: each line lists the whole chart, and a keystroke changes one line. */
export const EntryLineRow = memo(function EntryLineRow(props: EntryLineRowProps) {
  const { line, accountOptions, centerOptions, canRemove, onEdit, onRemove } = props
  const t = useT()
  const edit = (edit: Partial<EntryLine>) => onEdit(line.key, edit)
  // Leaving the field turns "12.5" into "12.50". An empty side sends '', which withLineEdit treats
  // as no reason to clear the other side.
  const amount = (side: 'debit' | 'credit') => (
    <AmountInput
      aria-label={t(accounting[side])}
      value={line[side]}
      onValueChange={text => edit({ [side]: text })}
      onBlur={() => edit({ [side]: withDecimals(line[side]) })}
    />
  )
  return (
    <li className="px-3 py-1.5">
      <FormLineGrid columns={ENTRY_COLUMNS}>
        <Select
          id={accountFieldId(line)}
          aria-label={t(accounting.account)}
          className={WRAPPING}
          options={accountOptions}
          value={line.accountId}
          onValueChange={accountId => edit({ accountId })}
        />
        <LocaleTextInput
          aria-label={t(accounting.lineMemo)}
          autoComplete="off"
          maxLength={200}
          value={line.memo}
          onChange={event => edit({ memo: event.target.value })}
        />
        {amount('debit')}
        {amount('credit')}
        <Select
          aria-label={t(accounting.costCenter)}
          className={WRAPPING}
          options={centerOptions}
          value={line.costCenterId}
          onValueChange={costCenterId => edit({ costCenterId })}
        />
        <IconButton
          className="size-8!"
          label={t(accounting.removeLine)}
          disabled={!canRemove}
          onClick={() => onRemove(line.key)}
        >
          <Trash2 />
        </IconButton>
      </FormLineGrid>
    </li>
  )
})
