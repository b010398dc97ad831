/*
 * Collects a manual entry in a dialog and posts it. This component owns the draft and the day; the
 * text fields, the invoice file and the lines change the draft through setDraft. On saving,
 * chosenDay checks the date, entryRequest turns the draft into a request, and a successful post
 * clears the draft. Closing merely hides the form, so the state has to live here, above the part
 * that is not rendered while closed.
 */
import { FileText } from 'lucide-react'
import { type Dispatch, type ReactNode, type SetStateAction, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AccountSummary, CostCenterSummary } from '#contract/accounting-results.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { enterGoesOn, FIELDS } from '#renderer/ui/field-focus.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { accounting } from '../accounting-labels.ts'
import { EntryTitle } from '../journal/entry-title.tsx'
import { AttachButton } from './attach-button.tsx'
import { BLANK_ENTRY, type EntryDraft, entryRequest, isPostable } from './entry-draft.ts'
import { ADD_LINE_ID, EntryLines } from './entry-lines.tsx'
import { chosenDay, useFormDay } from './form-day.ts'

interface ManualEntryDialogProps {
  readonly open: boolean
  readonly accounts: readonly AccountSummary[]
  readonly centers: readonly CostCenterSummary[]
  readonly onClose: () => void
  /**
   * Runs after a post and also through closeAndReload, where there is no entry to show; showSaved
   * runs only after a post.
   */
  readonly onSaved: () => void
  readonly showSaved: (what: ReactNode) => void
}

/** Posts an entry by hand. Keep it mounted: closing it loses nothing of what was typed. */
export function ManualEntryDialog(props: ManualEntryDialogProps) {
  const { open, accounts, centers, onClose, onSaved, showSaved } = props
  const t = useT()
  const [draft, setDraft] = useState(BLANK_ENTRY)
  // Has to stand before the early return: hooks must run in the same order at each render, and
  // this one has to see open change in both directions.
  const [day, setDay] = useFormDay(open)
  // Unmounts the fields but not this component, so the draft and the day outlast a closed dialog.
  if (!open) return null
  // Clears the draft but not the day. A user who posts for 28 February on 2 March finds 28
  // February again at the next showing, which helps when several entries of one day are typed in a
  // row.
  const finish = () => {
    setDraft(BLANK_ENTRY)
    onSaved()
  }
  // isPostable doesn't look at the date, so an emptied one is refused only on sending. As send is
  // async, the error thrown by chosenDay reaches FormDialog as a rejected promise, like a refusal
  // from the service. Cancelling through onClose keeps the draft, while closeAndReload drops it
  // just as a save does.
  return (
    <FormDialog
      size="wide"
      title={t(accounting.newEntry)}
      submitLabel={t(common.save)}
      canSubmit={isPostable(draft)}
      about="manual entry"
      send={async key => ipcClient.accounting.postManual(entryRequest(draft, chosenDay(day)), key)}
      onSent={entry => {
        finish()
        showSaved(<EntryTitle entry={entry} />)
      }}
      onClose={onClose}
      closeAndReload={finish}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its fields */}
      <div className="flex flex-col gap-4" onKeyDown={enterGoesOn(`${FIELDS}, #${ADD_LINE_ID}`)}>
        <div className="grid grid-cols-[8rem_10rem_1fr] gap-4">
          <EntryNumber />
          <DayField kind="entry" label={t(common.date)} value={day} onValueChange={setDay} />
          <TextField
            label={t(accounting.description_)}
            maxLength={300}
            value={draft.description}
            onValueChange={description => setDraft({ ...draft, description })}
          />
        </div>
        <div className="grid grid-cols-[19rem_1fr] gap-4">
          <TextField
            isCode
            label={t(accounting.invoiceNo)}
            maxLength={80}
            value={draft.reference}
            onValueChange={reference => setDraft({ ...draft, reference })}
          />
          <InvoiceFile draft={draft} setDraft={setDraft} />
        </div>
        <EntryLines lines={draft.lines} accounts={accounts} centers={centers} setDraft={setDraft} />
      </div>
    </FormDialog>
  )
}

/** The number that the entry is likely to get; another posting may take it first. */
function EntryNumber() {
  const t = useT()
  // This component is mounted only while the dialog is open, so the number is asked for again at
  // each opening and not while the user types.
  const { value } = useRequest(() => ipcClient.accounting.nextNumber(), [])
  // Until the number arrives, or if it never does, the value is empty and the placeholder shows.
  // The field can't be edited and is left out of the Tab order, and its number is not part of the
  // request.
  return (
    <Field label={t(accounting.entryNo)}>
      {control => (
        <Input
          {...control}
          readOnly
          tabIndex={-1}
          className="bg-sunken tabular-nums"
          placeholder={t(accounting.entryNoAuto)}
          value={value === undefined ? '' : `#${value}`}
        />
      )}
    </Field>
  )
}

interface InvoiceFileProps {
  readonly draft: EntryDraft
  readonly setDraft: Dispatch<SetStateAction<EntryDraft>>
}

/**
 * Shows either the attached file with a button to remove it, or the button to pick one. A
 * successful pick clears the earlier fault in the same update, so a message about a refused file
 * can't stand beside an accepted one.
 */
function InvoiceFile({ draft: { attachment, fileFault }, setDraft }: InvoiceFileProps) {
  const t = useT()
  // the form may be edited while the file is read
  const change = (edit: Partial<EntryDraft>) => setDraft(draft => ({ ...draft, ...edit }))
  return (
    <div className="min-w-0">
      <p className="mb-1.5 font-medium">{t(accounting.invoiceFile)}</p>
      {attachment ? (
        <div className="flex h-9 items-center gap-2 rounded-small border ps-3 pe-0.5">
          <FileText className="size-4 shrink-0 text-quiet" aria-hidden />
          <span className="min-w-0 grow">
            <CutText>{attachment.fileName}</CutText>
          </span>
          <Button look="ghost" size="small" onClick={() => change({ attachment: undefined })}>
            {t(accounting.removeFile)}
          </Button>
        </div>
      ) : (
        <AttachButton
          isField
          label={t(accounting.attachInvoice)}
          onPicked={attachment => change({ attachment, fileFault: undefined })}
          onError={fileFault => change({ fileFault })}
        />
      )}
      {fileFault && (
        <p role="alert" className="mt-1.5 text-small text-bad">
          {fileFault}
        </p>
      )}
    </div>
  )
}
