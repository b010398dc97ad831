/*
 * Keeps the amount and the notes as text while they are typed and converts them when the form is
 * sent, with notes of nothing but spaces sent as null. Sending and reloading are left to the
 * callbacks in the props.
 */
import { useState } from 'react'
import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, NotesField } from '#renderer/ui/form-fields.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import type { DeskDialogEnds } from './use-desk-dialog.ts'

interface OpeningDialogProps extends DeskDialogEnds {
  readonly open: boolean
  readonly labels: Readonly<Record<'title' | 'amount' | 'submit', Label>>
  readonly about: string
  readonly send: (amount: number, notes: string | null, key: string) => Promise<unknown>
}

const BLANK = { amount: '0', notes: '' }

/** Asks for the cash that a shift or a session starts with. What was typed survives a cancel. */
export function OpeningDialog(props: OpeningDialogProps) {
  const { open, labels, about, send, onSent, onClose, closeAndReload } = props
  const t = useT()
  const [form, setForm] = useState(BLANK)
  // Comes after the hooks, which React needs to run on every render. The component stays mounted
  // while it shows nothing, and so keeps its form.
  if (!open) return null
  return (
    <FormDialog
      title={t(labels.title)}
      submitLabel={t(labels.submit)}
      canSubmit={typedAmount(form.amount) !== undefined}
      about={about}
      send={key => send(Number(form.amount), form.notes.trim() || null, key)}
      onSent={async () => {
        // Awaited first, so the fields do not go blank while the dialog is still open during the
        // reload.
        await onSent()
        setForm(BLANK)
      }}
      onClose={onClose}
      closeAndReload={() => {
        // Unlike onClose, this way out drops what was typed.
        setForm(BLANK)
        closeAndReload()
      }}
    >
      <AmountField
        label={t(labels.amount)}
        value={form.amount}
        onValueChange={amount => setForm({ ...form, amount })}
      />
      <NotesField value={form.notes} onValueChange={notes => setForm({ ...form, notes })} />
    </FormDialog>
  )
}
