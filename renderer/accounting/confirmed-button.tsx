import { useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useAction } from '#renderer/ui/use-action.ts'

interface ConfirmedButtonProps {
  readonly label: string
  /** What is asked about. */
  readonly subject: string
  readonly question: string
  readonly isFinal?: boolean
  readonly disabled?: boolean
  readonly send: () => Promise<unknown>
  readonly onSent: () => void
}

/** A button that asks before it sends its request. */
export function ConfirmedButton(props: ConfirmedButtonProps) {
  const { label, subject, question, isFinal, disabled, send, onSent } = props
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
        destructive={isFinal}
        open={isAsking}
        title={subject}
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
