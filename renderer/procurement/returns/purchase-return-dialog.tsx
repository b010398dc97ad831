/*
 * Collects the quantities, reason, credit note and notes of a purchase return and sends them as
 * one request. The entries live in this component and not in the form dialog, and they belong to
 * the purchase object stored in the draft. Closing leaves them in place, a different purchase
 * clears them, and a finished return clears them before the caller is told. FormDialog supplies
 * the request key and decides when send runs.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { linesToReturn, type TypedQuantities } from '#renderer/returns/return-draft.ts'
import { ReturnLineEditor } from '#renderer/returns/return-line-editor.tsx'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { NotesField, TextField } from '#renderer/ui/form-fields.tsx'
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
  /**
   * The purchase that the entries were typed for; absent before the first opening and after a
   * return is finished.
   */
  readonly purchase?: SafePurchaseSummary
  readonly reason: string
  readonly creditNote: string
  readonly notes: string
}

const BLANK: Draft = { reason: '', creditNote: '', notes: '' }

/** Sends goods of a purchase back to its supplier. Keep it mounted, so that closing it doesn't lose the entries. */
export function PurchaseReturnDialog({ purchase, onClose, onReturned }: PurchaseReturnDialogProps) {
  const t = useT()
  const [draft, setDraft] = useState(BLANK)
  const [typed, setTyped] = useState<TypedQuantities>({})
  const start = (purchase?: SafePurchaseSummary) => {
    setDraft({ ...BLANK, purchase })
    setTyped({})
  }
  // Setting state while rendering makes React start over before it shows anything, so old entries
  // never appear under a new purchase. Storing the purchase in the draft ends the loop. The
  // comparison is by reference: the same purchase loaded again as a new object starts blank.
  if (purchase && purchase !== draft.purchase) start(purchase)
  // Comes after the hooks, and leaves the draft alone, so reopening the same object brings the
  // entries back.
  if (!purchase) return null
  const { reason, creditNote, notes } = draft
  const edit = (change: Partial<Draft>) => setDraft({ ...draft, ...change })
  // Clears first and without a purchase, so that even the same object starts blank next time.
  const finish = () => {
    start()
    onReturned()
  }
  // Being async, it turns an error thrown while the lines are built into a rejected promise, just
  // like a failed call. Blank notes with the reason "Damaged" send "Damaged" as notes; if both are
  // blank, null is sent.
  const send = async (requestKey: string) =>
    ipcClient.purchases.createReturn({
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
  return (
    <FormDialog
      size="large"
      title={`${t(purchases.purchaseReturn)} ${purchase.invoiceNumber ?? '—'}`}
      submitLabel={t(returnsLabels.createReturn)}
      busyLabel={t(common.processing)}
      about={`purchase return ${purchase.id}`}
      send={send}
      onSent={finish}
      onClose={onClose}
      closeAndReload={finish}
    >
      <ReturnLineEditor lines={purchase.lines} typed={typed} onTypedChange={setTyped} />
      <ArabicBlock className="grid gap-4 sm:grid-cols-2">
        <TextField
          label="سبب الإرجاع"
          maxLength={500}
          value={reason}
          onValueChange={reason => edit({ reason })}
        />
        <TextField
          isCode
          label="رقم الإشعار الدائن الصادر من المورد"
          maxLength={120}
          value={creditNote}
          onValueChange={creditNote => edit({ creditNote })}
        />
      </ArabicBlock>
      <NotesField value={notes} onValueChange={notes => edit({ notes })} />
    </FormDialog>
  )
}
