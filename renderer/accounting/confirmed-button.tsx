import { useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useAction } from '#renderer/ui/use-action.ts'

interface ConfirmedButtonProps {
  readonly label: string
  readonly question: string
  readonly disabled?: boolean
  readonly send: () => Promise<unknown>
  readonly onSent: () => void
}

/** A button that asks before it sends its request. */
export function ConfirmedButton({ label, question, disabled, send, onSent }: ConfirmedButtonProps) {
  const [isAsking, setAsking] = useState(false)
  const { isBusy, error, run, clearError } = useAction()
  const ask = () => {
    clearError()
    setAsking(true)
  }
  const confirm = async () => {
    if (!(await run(send))) return
    setAsking(false)
    onSent()
  }
  return (
    <>
      <Button disabled={disabled} onClick={ask}>
        {label}
      </Button>
      <ConfirmActionDialog
        destructive
        open={isAsking}
        title={label}
        description={question}
        actionLabel={label}
        isSubmitting={isBusy}
        error={error?.message}
        onOpenChange={setAsking}
        onConfirm={confirm}
      />
    </>
  )
}
