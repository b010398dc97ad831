import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/** The portal's status. `refresh` and `recount` both load it again, but only the first sets `isRefreshing`. */
export function usePortalStatus() {
  const { value: status, error, isBusy, reload } = useRequest(() => ipcClient.zatca.status(), [])
  const [isInBackground, setInBackground] = useState(false)
  function load(inBackground: boolean) {
    setInBackground(inBackground)
    return reload()
  }
  return {
    status,
    error,
    isRefreshing: isBusy && !isInBackground,
    refresh: () => load(false),
    recount: () => load(true),
  }
}
