import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { LastInvoiceField } from './last-invoice-field.tsx'
import { recovery } from './recovery-labels.ts'

/** What a page in place of the shop can send. The application starts again after each. */
export function useWayBack() {
  const t = useT()
  const { isBusy, error, run } = useAction()
  const [isRestarting, setRestarting] = useState(false)
  const [lastInvoiceNumber, setLastInvoiceNumber] = useState<string | null>('')
  const restartAfter = (request: () => Promise<unknown>) =>
    run(async () => {
      await request()
      setRestarting(true)
    })
  const isAboutNumber = error?.field === 'lastInvoiceNumber'
  return {
    isBusy: isBusy || isRestarting,
    isRestarting,
    /** What went wrong, unless the number's field says it. */
    error: isAboutNumber ? undefined : error?.message,
    goBack: () => restartAfter(() => ipcClient.recovery.goBack({ lastInvoiceNumber })),
    beginAnew: () => restartAfter(() => ipcClient.recovery.beginAnew({ lastInvoiceNumber })),
    returnToOther: () => restartAfter(() => ipcClient.recovery.returnToOther()),
    /** Asks for the last printed invoice, unless the offer says that its number is known. */
    numberField: (lastKnown: string | null) =>
      lastKnown !== null && (
        <LastInvoiceField
          value={lastInvoiceNumber}
          onValueChange={setLastInvoiceNumber}
          hint={fill(t(recovery.lastInvoiceHint), { name: lastKnown })}
          error={isAboutNumber ? error.message : undefined}
        />
      ),
  }
}
