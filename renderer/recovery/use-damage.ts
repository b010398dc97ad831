import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { Damage } from '#contract/damage.ts'
import { usePoll } from '#renderer/ui/use-poll.ts'

const EVERY_MS = isWebClient ? 60_000 : 10_000

/** Damage that the open shop has met; undefined while there is none. It asks at once after a failure, which may have met it. */
export function useDamage(failure?: string): Damage | undefined {
  const { value, refresh } = usePoll(() => ipcClient.damage.find(), EVERY_MS)
  useEffect(() => {
    if (failure) void refresh()
  }, [failure, refresh])
  return value ?? undefined
}

/** Closes the shop, and shows the way back to a backup in its place. */
export async function leaveForRecovery(): Promise<void> {
  await ipcClient.damage.recover()
  location.hash = 'recovery'
  location.reload()
}
