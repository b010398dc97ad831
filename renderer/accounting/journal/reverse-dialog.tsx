/*
 * Asks for a reason and posts the reversal of one entry. The parent decides by the entry prop
 * whether the dialog shows, and the reason lives here, so it outlasts a closed dialog. FormDialog
 * hands a key to the send function, which passes it on with the request; once that is done, finish
 * empties the reason and tells the parent.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { JournalEntrySummary } from '#contract/accounting-results.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import { EntryTitle } from './entry-title.tsx'

interface ReverseDialogProps {
  /** Open while there is one. */
  readonly entry: JournalEntrySummary | undefined
  readonly onClose: () => void
  /**
   * Called after sending and also for closeAndReload, so the parent should load the entries afresh
   * here.
   */
  readonly onReversed: () => void
}

/**
 * A manual entry needs no note. Reversing a reversal brings the first entry back into effect,
 * which calls for other words than an entry that came from a document.
 */
function consequenceOf({ sourceType }: JournalEntrySummary): Label | undefined {
  if (sourceType === 'manual') return undefined
  return sourceType === 'reversal' ? accounting.countsAgain : accounting.documentStays
}

/** Posts the opposite of an entry. Keep it mounted: closing it doesn't lose the reason. */
export function ReverseDialog({ entry, onClose, onReversed }: ReverseDialogProps) {
  const t = useT()
  // Has to stand above the early return: hooks must run in the same order on each render, with or
  // without an entry.
  const [reason, setReason] = useState('')
  if (!entry) return null
  const consequence = consequenceOf(entry)
  // Unlike onClose, this drops the reason, so that the next reversal starts with an empty field.
  const finish = () => {
    setReason('')
    onReversed()
  }
  return (
    <FormDialog
      title={t(accounting.reverse)}
      description={<EntryTitle entry={entry} />}
      submitLabel={t(accounting.reverse)}
      about={`reversal ${entry.id}`}
      send={key => ipcClient.accounting.reverse({ entryId: entry.id, reason }, key)}
      onSent={finish}
      onClose={onClose}
      closeAndReload={finish}
    >
      {consequence && <p className="text-quiet">{t(consequence)}</p>}
      <TextField
        label={t(accounting.reverseReason)}
        maxLength={300}
        value={reason}
        onValueChange={setReason}
      />
    </FormDialog>
  )
}
