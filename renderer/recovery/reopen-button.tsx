/*
 * Sends the request to reopen the shop and then shows that the application starts again. A failure
 * shows its message above the button, which can be pressed once more.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { recovery } from './recovery-labels.ts'

interface ReopenButtonProps {
  readonly look?: 'primary'
  readonly children: string
}

/** Opens the shop again as it is. */
export function ReopenButton({ look, children }: ReopenButtonProps) {
  const t = useT()
  const { isBusy, error, run } = useAction()
  // Set from the result of run, so it turns true only after a success. Nothing sets it back, and
  // the button doesn't return while the restart is awaited.
  const [isRestarting, setRestarting] = useState(false)
  if (isRestarting) return <BusyLine>{t(recovery.restarting)}</BusyLine>
  return (
    <>
      {error && <Alert>{error.message}</Alert>}
      <Button
        size="large"
        look={look}
        disabled={isBusy}
        onClick={async () => setRestarting(await run(() => ipcClient.recovery.reopen()))}
      >
        {children}
      </Button>
    </>
  )
}
