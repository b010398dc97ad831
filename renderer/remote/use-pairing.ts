import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { PairingQr, PosSyncStatus } from '#contract/remote.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/** The pairing code that is shown, and what can be done with it. */
export function usePairing() {
  const status = useRequest(openForPairing, [])
  const [qr, setQr] = useState<PairingQr>()
  const { isBusy, error, run } = useAction()
  const code = status.value?.activeCode ?? undefined
  return {
    status: status.value,
    code,
    // a new code replaces the QR code too
    qr: qr?.code === code?.code ? qr : undefined,
    isBusy: isBusy || status.isBusy,
    error: error?.message ?? status.error,
    reload: status.reload,
    newCode: () =>
      run(async () => {
        await ipcClient.posSync.generateCode()
        await status.reload()
      }),
    showQr: () =>
      run(async () => {
        setQr(await ipcClient.posSync.getQr())
        await status.reload()
      }),
  }
}

/** A code is worth nothing while the server is stopped, as after a restart. Issuing one starts the server. */
async function openForPairing(): Promise<PosSyncStatus> {
  const status = await ipcClient.posSync.getStatus()
  if (status.activeCode && status.isRunning) return status
  await ipcClient.posSync.generateCode()
  return await ipcClient.posSync.getStatus()
}
