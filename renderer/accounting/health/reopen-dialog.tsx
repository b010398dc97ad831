/*
 * Asks for a reason and sends the reopening of a month. The parent decides what follows:
 * onReopened serves both after sending and for closeAndReload, while onClose only dismisses the
 * dialog.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'

interface ReopenDialogProps {
  /** Names the closing that is undone: the same month can be closed and opened again. */
  readonly closing: string
  readonly onClose: () => void
  readonly onReopened: () => void
}

const SHORTEST_REASON = 3

/**
 * The closing goes only into `about`; the request itself carries the reason and the key.
 */
export function ReopenDialog({ closing, onClose, onReopened }: ReopenDialogProps) {
  const t = useT()
  const [text, setText] = useState('')
  // The trimmed text is both measured and sent. Two letters among spaces count as 2, below the 3
  // required, so the form cannot be submitted.
  const reason = text.trim()
  return (
    <FormDialog
      title={t(accounting.reopenMonth)}
      submitLabel={t(accounting.reopen)}
      canSubmit={reason.length >= SHORTEST_REASON}
      about={`month reopening ${closing}`}
      send={key => ipcClient.accounting.reopenMonth({ reason }, key)}
      onSent={onReopened}
      onClose={onClose}
      closeAndReload={onReopened}
    >
      <TextField label={t(accounting.reopenReason)} maxLength={300} value={text} onValueChange={setText} />
    </FormDialog>
  )
}
