import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { linesToReturn, type TypedQuantities } from '#renderer/returns/return-draft.ts'
import { ReturnLineEditor } from '#renderer/returns/return-line-editor.tsx'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { NotesField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ArabicBlock } from '../arabic-block.tsx'
import { purchases } from '../purchase-labels.ts'

interface PurchaseReturnDialogProps {
  /** The dialog is open while there is one. */
  readonly purchase: SafePurchaseSummary | undefined
  readonly onClose: () => void
  /** The caller closes the dialog and reloads. */
  readonly onReturned: () => void
}

/**
 * Sends goods of a purchase back to its supplier. Keep it mounted: reopened on the same purchase, it has its
 * entries and its request key still, so a return whose answer was lost isn't made twice.
 */
export function PurchaseReturnDialog({ purchase, onClose, onReturned }: PurchaseReturnDialogProps) {
  const [draft, setDraft] = useState<{
    readonly purchase: SafePurchaseSummary
    readonly requestKey: string
  }>()
  if (purchase && purchase !== draft?.purchase) setDraft({ purchase, requestKey: crypto.randomUUID() })
  if (!draft) return null
  const finish = () => {
    setDraft(undefined)
    onReturned()
  }
  return (
    <ReturnForm
      key={draft.requestKey}
      {...draft}
      isOpen={purchase !== undefined}
      onClose={onClose}
      onReturned={finish}
    />
  )
}

interface ReturnFormProps extends Omit<PurchaseReturnDialogProps, 'purchase'> {
  readonly purchase: SafePurchaseSummary
  readonly requestKey: string
  readonly isOpen: boolean
}

function ReturnForm({ purchase, requestKey, isOpen, onClose, onReturned }: ReturnFormProps) {
  const t = useT()
  const [typed, setTyped] = useState<TypedQuantities>({})
  const [reason, setReason] = useState('')
  const [creditNote, setCreditNote] = useState('')
  const [notes, setNotes] = useState('')
  if (!isOpen) return null
  const send = () =>
    ipcClient.purchases.createReturn({
      requestKey,
      originalPurchaseId: purchase.id,
      lines: linesToReturn(purchase.lines, typed, {
        invalid: t(returnsLabels.quantityInvalid),
        none: t(purchases.enterReturnQuantity),
      }),
      reason,
      supplierCreditNoteNumber: creditNote,
      // the history of returns shows and searches the notes as the reason
      notes: notes.trim() || reason.trim() || null,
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
