/*
 * Shows the form of a purchase and takes it from completing to recorded. Draft, sending state and
 * look-ups live in a store outside the component, so closing keeps the entries; only the fault
 * that is pointed out is local. Submitting waits for the look-ups, then `record` either focuses
 * the first faulty field or sends the request. Success starts the next purchase and tells the
 * caller. An attempt without an answer is remembered outside too, and changes what closing does
 * and which buttons there are.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import { ipcClient } from '#bridge/ipc-client.ts'
import { localDayOf } from '#common/local-day-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { LOOK_UP_LATE_MS } from '#renderer/sales/cart/use-look-ups.ts'
import { useClock } from '#renderer/shell/clock.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { enterGoesOn, FIELDS, focusFieldById } from '#renderer/ui/field-focus.ts'
import { useT } from '#renderer/ui/language.ts'
import { guardUnanswered, sendOnce } from '#renderer/ui/send-once.ts'
import { useIsLate } from '#renderer/ui/use-is-late.ts'
import { ProcurementAttachments } from '../../procurement-attachments.tsx'
import { purchases } from '../../purchase-labels.ts'
import { CompletionNotice } from './completion-notice.tsx'
import { type Fault, faultsOf } from './draft-faults.ts'
import { InvoiceFields, SupplierChoice } from './invoice-fields.tsx'
import { newPurchase } from './new-purchase-labels.ts'
import type { PurchaseDraft } from './purchase-draft.ts'
import {
  leavePurchases,
  PURCHASE,
  purchaseFormStore,
  startNextPurchase,
  unansweredDraft,
} from './purchase-form.ts'
import { PurchaseLines } from './purchase-lines.tsx'
import { requestOf, totalsOf } from './purchase-request.ts'
import { RunningTotals } from './running-totals.tsx'
import { SettlementFields } from './settlement-fields.tsx'

interface NewPurchaseDialogProps {
  readonly open: boolean
  /** The active ones. */
  readonly suppliers: readonly SafeSupplierSummary[]
  /**
   * Called only to close, and not while an attempt is unanswered: `onCompleted` is called then.
   */
  readonly onOpenChange: (open: boolean) => void
  /** The caller closes the dialog and reloads. */
  readonly onCompleted: () => void
}

const MINUTE_MS = 60_000

/** Records a supplier's invoice. Its entries outlive it. */
export function NewPurchaseDialog({ open, suppliers, onOpenChange, onCompleted }: NewPurchaseDialogProps) {
  const t = useT()
  // The form itself is selected, not only its contents, because the next purchase may bring
  // another one with its own store and look-ups.
  const form = useStore(purchaseFormStore, ({ form }) => form)
  const { change, lookUps } = form
  const { draft, isSending, failure } = useStore(form.store)
  // Waiting shows only once a look-up takes longer than usual, so a quick answer doesn't make the
  // button flicker.
  const isWaiting = useStore(lookUps.store, ({ isWaiting, isBusy }) => isWaiting && isBusy)
  const isLate = useIsLate(isWaiting, LOOK_UP_LATE_MS)
  const [pointedOut, setPointedOut] = useState<Fault>()
  // The guard's own clean-up is handed back, so it lasts as long as the dialog is open.
  useEffect(() => (open ? guardUnanswered(PURCHASE) : undefined), [open])
  // Returned as the clean-up, so it runs when the component goes, not when it appears.
  useLayoutEffect(() => leavePurchases, [])
  useLayoutEffect(() => {
    if (!open) return
    form.renewDates(true)
    // Closing while completing still waits for an answer must not record the purchase afterwards.
    return lookUps.stopWaiting
  }, [open, form, lookUps])
  // The clock is followed by the minute, but only a change of the day runs the effect below.
  const today = localDayOf(useClock(MINUTE_MS))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day may begin while the form is open
  useLayoutEffect(() => {
    if (open) form.renewDates(false)
  }, [open, form, today])

  const supplierOf = ({ supplierId }: PurchaseDraft) => suppliers.find(({ id }) => id === supplierId)
  const supplier = supplierOf(draft)
  const totals = totalsOf(draft, supplier?.profile)
  // Serves success as well as the button that clears the form after an attempt whose outcome isn't
  // certain.
  function finish() {
    startNextPurchase()
    onCompleted()
  }
  // May run long after the submit, when answers have added lines. So it reads the draft from the
  // store and calculates the totals again from that draft; those of the last draw could have other
  // lines at the same index.
  function record() {
    const { draft } = form.store.getState() // as it is by now
    // Only the first fault is taken. Without one, this is undefined and takes away the notice of
    // an earlier try.
    const [fault] = faultsOf(draft, totalsOf(draft, supplierOf(draft)?.profile))
    flushSync(() => setPointedOut(fault)) // the notice takes its room before the field is scrolled to
    if (fault) return focusFieldById(fault.fieldId)
    void form.send(async () => {
      const { isEarlier } = await sendOnce(
        PURCHASE,
        key => ipcClient.purchases.complete(requestOf(draft, key)),
        draft,
      )
      // The answer belongs to an earlier recording, so the draft as it is now may not be what was
      // recorded. Instead of finishing, this becomes a failure with `isRecorded`, which blocks
      // completing again and offers to clear the form.
      if (isEarlier) throw refusal(procurementMessages.purchaseKeyReused, { isRecorded: true })
      finish()
    })
  }
  // The submit handler hands over a callback that may wait for look-ups. Through the ref it calls
  // the `record` of the latest draw, with the form and suppliers of that time, not those of the
  // moment of pressing.
  const latest = useRef(record)
  latest.current = record
  // Blocks only completing. Cancel is disabled by sending alone, so waiting for a look-up can be
  // broken off.
  const isBusy = isSending || isWaiting
  const isUnanswered = unansweredDraft() !== undefined
  const wasRecordedEarlier = failure?.isRecorded === true
  // After an unanswered attempt the purchase may be in the list already, so the caller has to
  // reload it, not just close.
  const close = () => (isUnanswered ? onCompleted() : onOpenChange(false))
  // the notice goes once that field is mended
  const fault = pointedOut && faultsOf(draft, totals).find(({ fieldId }) => fieldId === pointedOut.fieldId)
  // Missing entries are marked only while a fault is pointed out, so a form that has just been
  // opened isn't full of marks. The button to clear appears if an attempt is unanswered or was
  // recorded earlier, since correcting an entry doesn't settle either.
  return (
    <Dialog
      open={open}
      size="window"
      title={t(purchases.newPurchase)}
      isBusy={isSending}
      onOpenChange={close}
      onSubmit={() => lookUps.recordAfterAll(() => latest.current())}
      footer={
        <div className="-my-1 flex min-w-0 grow flex-col gap-2">
          <CompletionNotice fault={fault} failure={failure} isUnanswered={isUnanswered} />
          {isLate && <Alert tone="warn">{t(common.stillTrying)}</Alert>}
          <div className="flex min-h-11 items-center gap-2">
            <div className="min-w-0 grow">{draft.lines.length > 0 && <RunningTotals totals={totals} />}</div>
            {(isUnanswered || wasRecordedEarlier) && (
              <Button disabled={isSending} onClick={finish}>
                {t(newPurchase.clearAndShowList)}
              </Button>
            )}
            <Button disabled={isSending} onClick={close}>
              {t(common.cancel)}
            </Button>
            <Button type="submit" look="primary" disabled={isBusy || wasRecordedEarlier}>
              {t(isBusy ? common.saving : purchases.completePurchase)}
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
          isLocked={isSending}
          form={form}
        />
        <SettlementFields draft={draft} onChange={change} />
        <ProcurementAttachments
          value={draft.attachments}
          onChange={attachments => change({ attachments })}
          onReading={lookUps.waitFor}
        />
      </div>
    </Dialog>
  )
}
