import { useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useIsLate } from '#renderer/ui/use-is-late.ts'

interface ConfirmedButtonProps {
  readonly label: string
  /** What is asked about. */
  readonly subject: string
  readonly question: string
  readonly isFinal?: boolean
  readonly disabled?: boolean
  readonly send: (key: string) => Promise<unknown>
  /** Shows what has changed. */
  readonly reload: () => Promise<void>
}

/** A button that asks before it sends its request. */
export function ConfirmedButton(props: ConfirmedButtonProps) {
  const t = useT()
  const { label, subject, question, isFinal, disabled, send, reload } = props
  /** Each time it asks, it is about a new change. */
  const [key, setKey] = useState<string>()
  const { isBusy, error, run, clearError } = useAction()
  const isLate = useIsLate(isBusy)
  const ask = () => {
    clearError()
    setKey(crypto.randomUUID())
  }
  function close() {
    setKey(undefined)
    void reload() // also when it is given up: only the answer may have been lost
  }
  const confirm = async () => {
    if (key && (await run(() => send(key)))) close()
  }
  return (
    <>
      <Button disabled={disabled} onClick={ask}>
        {label}
      </Button>
      <ConfirmActionDialog
        destructive={isFinal}
        open={key !== undefined}
        title={subject}
        description={question}
        actionLabel={label}
        isSubmitting={isBusy}
        busyLabel={isLate ? t(common.stillTrying) : undefined}
        error={error?.message}
        onOpenChange={error ? close : () => setKey(undefined)}
        onConfirm={confirm}
      />
    </>
  )
}
