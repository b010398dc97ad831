/*
 * Locks all phones out by changing the shared token, after a question in a dialog. The states run
 * from asking to done: a success closes the dialog, shows the confirmation and tells the parent,
 * while a failure leaves the dialog open with its message.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { Success } from '#renderer/ui/success.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { pairing as labels } from './pairing-labels.ts'

interface LockOutPhonesProps {
  /** The codes on the screen are worth nothing any more. */
  readonly onLockedOut: () => Promise<void>
}

/** For a lost phone: all share one token, so all have to pair again. */
export function LockOutPhones({ onLockedOut }: LockOutPhonesProps) {
  const t = useT()
  const { isBusy, error, run, clearError } = useAction()
  const [isAsking, setAsking] = useState(false)
  const [isDone, setDone] = useState(false)
  const ask = () => {
    // The error and the confirmation outlive the dialog, so both are cleared here. Otherwise a
    // second attempt would open with the message of the first.
    clearError()
    setDone(false)
    setAsking(true)
  }
  const lockOut = async () => {
    // A failed run gives a falsy result, and then neither the confirmation nor onLockedOut may
    // follow, as the phones haven't been reported as locked out.
    if (!(await run(ipcClient.posSync.rotateToken))) return
    setAsking(false)
    setDone(true)
    // Comes last, so that the dialog doesn't wait for the parent to finish its work.
    await onLockedOut()
  }
  return (
    <Card className="flex flex-col gap-3 p-5">
      <div className="flex flex-wrap items-center justify-between gap-3">
        <p className="min-w-60 flex-1 text-quiet">{t(labels.lostPhone)}</p>
        <Button onClick={ask}>{t(labels.lockOut)}</Button>
      </div>
      {isDone && <Success>{t(labels.lockedOut)}</Success>}
      <ConfirmActionDialog
        open={isAsking}
        onOpenChange={setAsking}
        title={t(labels.lockOut)}
        description={t(labels.lockOutQuestion)}
        actionLabel={t(labels.lockOut)}
        destructive
        isSubmitting={isBusy}
        error={error?.message}
        onConfirm={lockOut}
      />
    </Card>
  )
}
