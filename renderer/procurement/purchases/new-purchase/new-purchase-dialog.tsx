import { useCallback, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import { localDayOf } from '#common/local-day-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { enterGoesOn, FIELDS, focusFieldById } from '#renderer/ui/field-focus.ts'
import { useT } from '#renderer/ui/language.ts'
import { forgetUnanswered, guardUnanswered, sendOnce, unansweredEntries } from '#renderer/ui/send-once.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { ProcurementAttachments } from '../../procurement-attachments.tsx'
import { purchases } from '../../purchase-labels.ts'
import { CompletionNotice } from './completion-notice.tsx'
import { type Fault, faultsOf } from './draft-faults.ts'
import { InvoiceFields, SupplierChoice } from './invoice-fields.tsx'
import { newPurchase } from './new-purchase-labels.ts'
import { emptyDraft, nextDraft, type PurchaseDraft } from './purchase-draft.ts'
import { PurchaseLines } from './purchase-lines.tsx'
import { requestOf, totalsOf } from './purchase-request.ts'
import { RunningTotals } from './running-totals.tsx'
import { SettlementFields } from './settlement-fields.tsx'

interface NewPurchaseDialogProps {
  readonly open: boolean
  /** The active ones. */
  readonly suppliers: readonly SafeSupplierSummary[]
  readonly onOpenChange: (open: boolean) => void
  /** The caller closes the dialog and reloads. */
  readonly onCompleted: () => void
}

const ABOUT = 'new purchase'
const unansweredDraft = () => unansweredEntries<unknown, PurchaseDraft>(ABOUT)?.fields

/** Records a supplier's invoice. Keep it mounted, so that closing it doesn't lose the entries. */
export function NewPurchaseDialog({ open, suppliers, onOpenChange, onCompleted }: NewPurchaseDialogProps) {
  const t = useT()
  const [draft, setDraft] = useState(() => unansweredDraft() ?? emptyDraft(localDayOf(new Date())))
  const change = useCallback((edit: Partial<PurchaseDraft>) => setDraft(draft => ({ ...draft, ...edit })), [])
  const [pointedOut, setPointedOut] = useState<Fault>()
  const completion = useAction()
  useEffect(() => (open ? guardUnanswered(ABOUT) : undefined), [open])

  const supplier = suppliers.find(({ id }) => id === draft.supplierId)
  const totals = totalsOf(draft, supplier?.profile)
  function finish() {
    forgetUnanswered(ABOUT)
    setDraft(nextDraft)
    completion.clearError()
    onCompleted()
  }
  function submit() {
    const [fault] = faultsOf(draft, totals)
    flushSync(() => setPointedOut(fault)) // the notice takes its room before the field is scrolled to
    if (fault) return focusFieldById(fault.fieldId)
    void completion.run(async () => {
      const { isEarlier } = await sendOnce(
        ABOUT,
        key => ipcClient.purchases.complete(requestOf(draft, key)),
        draft,
      )
      if (isEarlier) throw refusal(procurementMessages.purchaseKeyReused, { isRecorded: true })
      finish()
    })
  }
  const isUnanswered = unansweredDraft() !== undefined
  const wasRecordedEarlier = completion.error?.isRecorded === true
  const close = () => (isUnanswered ? onCompleted() : onOpenChange(false))
  // the notice goes once that field is mended
  const fault = pointedOut && faultsOf(draft, totals).find(({ fieldId }) => fieldId === pointedOut.fieldId)
  return (
    <Dialog
      open={open}
      size="window"
      title={t(purchases.newPurchase)}
      isBusy={completion.isBusy}
      onOpenChange={close}
      onSubmit={submit}
      footer={
        <div className="-my-1 flex min-w-0 grow flex-col gap-2">
          <CompletionNotice fault={fault} failure={completion.error} isUnanswered={isUnanswered} />
          <div className="flex min-h-11 items-center gap-2">
            <div className="min-w-0 grow">{draft.lines.length > 0 && <RunningTotals totals={totals} />}</div>
            {(isUnanswered || wasRecordedEarlier) && (
              <Button disabled={completion.isBusy} onClick={finish}>
                {t(newPurchase.clearAndShowList)}
              </Button>
            )}
            <Button disabled={completion.isBusy} onClick={close}>
              {t(common.cancel)}
            </Button>
            <Button type="submit" look="primary" disabled={completion.isBusy || wasRecordedEarlier}>
              {t(completion.isBusy ? common.saving : purchases.completePurchase)}
            </Button>
          </div>
        </div>
      }
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its fields */}
      <div onKeyDown={enterGoesOn(FIELDS)} className="flex flex-col gap-3 [&_:is(input,select)]:scroll-mb-3">
        <SupplierChoice suppliers={suppliers} supplier={supplier} onChange={change} />
        <InvoiceFields draft={draft} onChange={change} />
        <PurchaseLines
          lines={draft.lines}
          totals={totals}
          marksMissing={fault !== undefined}
          isLocked={completion.isBusy}
          setDraft={setDraft}
        />
        <SettlementFields draft={draft} onChange={change} />
        <ProcurementAttachments value={draft.attachments} onChange={attachments => change({ attachments })} />
      </div>
    </Dialog>
  )
}
