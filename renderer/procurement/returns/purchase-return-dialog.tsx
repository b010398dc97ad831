import { useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { linesToReturn, type TypedQuantities } from '#renderer/returns/return-draft.ts'
import { ReturnLineEditor } from '#renderer/returns/return-line-editor.tsx'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { NotesField, TextField } from '#renderer/ui/form-fields.tsx'
import { isUnanswered } from '#renderer/ui/is-unanswered.ts'
import { useT } from '#renderer/ui/language.ts'
import { purchases } from '../purchase-labels.ts'

interface PurchaseReturnDialogProps {
  /** The dialog is open while there is one. */
  readonly purchase: SafePurchaseSummary | undefined
  readonly onClose: () => void
  /** The caller closes the dialog and reloads. */
  readonly onReturned: () => void
}

interface Draft {
  readonly purchase: SafePurchaseSummary
  readonly requestKey: string
  /** What is known of an attempt whose answer never came. */
  readonly lostAttempt?: 'unknown' | 'recorded'
}

/**
 * Sends goods of a purchase back to its supplier. Keep it mounted: after a lost answer, that purchase opens with the
 * same entries and request key, so the return isn't made twice.
 */
export function PurchaseReturnDialog({ purchase, onClose, onReturned }: PurchaseReturnDialogProps) {
  const [draft, setDraft] = useState<Draft>()
  if (purchase && purchase !== draft?.purchase) {
    const goesOn = draft?.lostAttempt && draft.purchase.id === purchase.id
    setDraft(goesOn ? { ...draft, purchase } : { purchase, requestKey: crypto.randomUUID() })
  }
  if (!draft) return null
  const finish = () => {
    setDraft(undefined)
    onReturned()
  }
  const noteFailure = (failure: DomainErrorPayload) => {
    if (failure.isRecorded) setDraft({ ...draft, lostAttempt: 'recorded' })
    else if (isUnanswered(failure)) setDraft({ lostAttempt: 'unknown', ...draft })
  }
  // a return that may have been recorded must show in the caller's lists
  const close = draft.lostAttempt ? { unknown: onReturned, recorded: finish }[draft.lostAttempt] : onClose
  return (
    <ReturnForm
      key={draft.requestKey}
      {...draft}
      isOpen={purchase !== undefined}
      onClose={close}
      onReturned={finish}
      onFailure={noteFailure}
    />
  )
}

interface ReturnFormProps extends Draft, Omit<PurchaseReturnDialogProps, 'purchase'> {
  readonly isOpen: boolean
  readonly onFailure: (failure: DomainErrorPayload) => void
}

const ADVICE = { unknown: returnsLabels.mayBeReturned, recorded: returnsLabels.returnedEarlier }

function ReturnForm(props: ReturnFormProps) {
  const { purchase, requestKey, lostAttempt, isOpen, onClose, onReturned, onFailure } = props
  const t = useT()
  const [typed, setTyped] = useState<TypedQuantities>({})
  const [reason, setReason] = useState('')
  const [creditNote, setCreditNote] = useState('')
  const [notes, setNotes] = useState('')
  if (!isOpen) return null
  const send = () =>
    ipcClient.purchases
      .createReturn({
        requestKey,
        originalPurchaseId: purchase.id,
        lines: linesToReturn(purchase.lines, typed, {
          invalid: returnsLabels.quantityInvalid,
          none: purchases.enterReturnQuantity,
        }),
        reason,
        supplierCreditNoteNumber: creditNote,
        // the history of returns shows and searches the notes as the reason
        notes: notes.trim() || reason.trim() || null,
      })
      .catch(failure => {
        onFailure(toAuthError(failure))
        throw failure
      })
  return (
    <FormDialog
      size="large"
      title={`${t(purchases.purchaseReturn)} ${purchase.invoiceNumber ?? '—'}`}
      submitLabel={t(returnsLabels.createReturn)}
      busyLabel={t(common.processing)}
      send={send}
      onSent={onReturned}
      onClose={onClose}
    >
      {lostAttempt && <Alert tone="warn">{t(ADVICE[lostAttempt])}</Alert>}
      <ReturnLineEditor lines={purchase.lines} typed={typed} onTypedChange={setTyped} />
      <ArabicBlock className="grid gap-4 sm:grid-cols-2">
        <TextField label="سبب الإرجاع" maxLength={500} value={reason} onValueChange={setReason} />
        <TextField
          label="رقم الإشعار الدائن الصادر من المورد"
          maxLength={120}
          value={creditNote}
          onValueChange={setCreditNote}
        />
      </ArabicBlock>
      <NotesField value={notes} onValueChange={setNotes} />
    </FormDialog>
  )
}
