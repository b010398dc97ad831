/*
 * Shows the lines of a draft that the parent owns, with running totals and the difference between
 * the sides. An edit goes from a row through lineActions into setDraft, and the changed lines
 * return as a prop, from which the totals are computed anew. Option lists and actions are memoized
 * because the rows are: a new array or function at each keystroke would render every row again.
 */
import { Plus } from 'lucide-react'
import { type Dispatch, type SetStateAction, useMemo } from 'react'
import { flushSync } from 'react-dom'
import { fromCents } from '#common/decimal.ts'
import type { AccountSummary, CostCenterSummary } from '#contract/accounting-results.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { FormLineGrid, FormLineGridHeader } from '#renderer/ui/form-line-grid.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import { centerText, codeAndName } from '../names.ts'
import { blankLineAfter, type EntryDraft, type EntryLine, totalsOf, withLineEdit } from './entry-draft.ts'
import { accountFieldId, ENTRY_COLUMNS, EntryLineRow } from './entry-line-row.tsx'

/**
 * Shared with the dialog, which adds this button to the selector it gives enterGoesOn. Removing a
 * line also moves the focus here.
 */
export const ADD_LINE_ID = 'entry-add-line'

interface EntryLinesProps {
  readonly lines: readonly EntryLine[]
  readonly accounts: readonly AccountSummary[]
  readonly centers: readonly CostCenterSummary[]
  readonly setDraft: Dispatch<SetStateAction<EntryDraft>>
}

/**
 * The lines of a manual entry. Many of them scroll by themselves, between their captions and their totals, which
 * are inset like the text of the fields.
 */
export function EntryLines({ lines, accounts, centers, setDraft }: EntryLinesProps) {
  const t = useT()
  // The actions close over setDraft alone, so they keep their identity for as long as it does,
  // whatever happens to the lines.
  const { edit, remove } = useMemo(() => lineActions(setDraft), [setDraft])
  // The empty value matches the accountId of a blank line, so a new row shows the prompt. Accounts
  // that can't be posted to or are inactive are left out.
  const accountOptions = useMemo(
    () => [
      { value: '', text: t(accounting.chooseAccount) },
      ...accounts
        .filter(({ isPostable, isActive }) => isPostable && isActive)
        .map(account => ({ value: account.id, text: codeAndName(account, t) })),
    ],
    [accounts, t],
  )
  // The dash is a real choice here: its empty value becomes null in the request, and the line is
  // still complete.
  const centerOptions = useMemo(
    () => [
      { value: '', text: '—' },
      ...centers
        .filter(({ isActive }) => isActive)
        .map(center => ({ value: center.id, text: centerText(center) })),
    ],
    [centers],
  )
  // Sums of whole cents, so the two sides can be compared exactly, without the drift of added
  // decimals.
  const { debitCents, creditCents, isBlank } = totalsOf(lines)
  // The select of the new row must be in the document before it can be focused. flushSync makes
  // React render the row at once; without it the state change would still be pending when
  // focusFieldById looks for the id.
  function add() {
    // Made outside the updater because its key is needed twice: in the draft and in the id to
    // focus.
    const added = blankLineAfter(lines)
    flushSync(() => setDraft(draft => ({ ...draft, lines: [...draft.lines, added] })))
    focusFieldById(accountFieldId(added))
  }
  // Rows can be removed only while there are more than two, the least that isPostable accepts.
  // When isBlank is true the status cell evaluates to true, which React renders as nothing, so an
  // untouched form shows neither the badge nor a difference. Sides of 1000 and 1001 cents show a
  // difference of 0.01.
  return (
    <div className="flex flex-col gap-2">
      <div className="max-h-[max(11rem,100dvh-24.5rem)] scroll-py-11 overflow-y-auto rounded-medium border">
        <FormLineGridHeader
          columns={ENTRY_COLUMNS}
          className="sticky -top-px z-10 border-b bg-raised px-3 py-2 *:px-3.25"
          labels={[
            { label: t(accounting.account) },
            { label: t(accounting.lineMemo) },
            { label: t(accounting.debit), kind: 'money' },
            { label: t(accounting.credit), kind: 'money' },
            { label: t(accounting.costCenter) },
          ]}
        />
        <ol className="py-1">
          {lines.map(line => (
            <EntryLineRow
              key={line.key}
              line={line}
              accountOptions={accountOptions}
              centerOptions={centerOptions}
              canRemove={lines.length > 2}
              onEdit={edit}
              onRemove={remove}
            />
          ))}
        </ol>
        <FormLineGrid
          columns={ENTRY_COLUMNS}
          className="sticky bottom-0 z-10 border-t bg-raised px-3 py-2 font-semibold tabular-nums *:px-3.25"
        >
          <span className="col-span-2">{t(accounting.totals)}</span>
          <Total cents={debitCents} />
          <Total cents={creditCents} />
          <span className="col-span-2 text-small">
            {isBlank ||
              (debitCents === creditCents ? (
                <Badge tone="good">{t(accounting.balanced)}</Badge>
              ) : (
                <span className="text-bad">
                  {t(common.difference)}: <bdi>{amountText(Math.abs(debitCents - creditCents))}</bdi>
                </span>
              ))}
          </span>
        </FormLineGrid>
      </div>
      <div className="flex items-center gap-4">
        <Button id={ADD_LINE_ID} onClick={add}>
          <Plus />
          {t(accounting.addLine)}
        </Button>
        {!isBlank && debitCents !== creditCents && <p className="text-bad">{t(accounting.mustBalance)}</p>}
      </div>
    </div>
  )
}

const amountText = (cents: number): string => fromCents(cents).toFixed(2)

/**
 * The bdi keeps a minus sign or the digits from being reordered by right-to-left text around them.
 */
const Total = ({ cents }: { readonly cents: number }) => <bdi className="text-right">{amountText(cents)}</bdi>

/**
 * Each action uses the updater form of setDraft and so works on the latest draft, not on the lines
 * of some earlier render. That is what lets a single pair of functions live through many edits.
 */
function lineActions(setDraft: EntryLinesProps['setDraft']) {
  const change = (next: (lines: readonly EntryLine[]) => EntryLine[]) =>
    setDraft(draft => ({ ...draft, lines: next(draft.lines) }))
  return {
    edit: (key: number, edit: Partial<EntryLine>) => change(lines => withLineEdit(lines, key, edit)),
    // The focus moves first, while the pressed button still exists. Once its row is gone, the
    // focus would be lost with it and a keyboard user would have to start over.
    remove(key: number) {
      focusFieldById(ADD_LINE_ID)
      change(lines => lines.filter(line => line.key !== key))
    },
  }
}
