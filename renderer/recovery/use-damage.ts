import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { Label } from '#renderer/ui/language.ts'
import { usePoll } from '#renderer/ui/use-poll.ts'

const EVERY_MS = isWebClient ? 60_000 : 10_000

export interface FoundDamage {
  readonly text: Label
  /** The user may close the shop and go back to a backup. */
  readonly mayGoBack: boolean
}

export const findBackup: Label = { en: 'Find a sound backup', ar: 'البحث عن نسخة سليمة' }

/** Damage that the open shop has met; undefined while there is none. It asks at once after a failure, which may have met it. */
export function useDamage(failure?: string): FoundDamage | undefined {
  const { value, refresh } = usePoll(findDamage, EVERY_MS)
  useEffect(() => {
    if (failure) void refresh()
  }, [failure, refresh])
  return value
}

async function findDamage(): Promise<FoundDamage | undefined> {
  const damage = await ipcClient.damage.find()
  if (!damage) return undefined
  // hardly any shop ever needs it, so the first page doesn't load it
  const { damageText } = await import('./damage-text.ts')
  return { text: damageText(damage), mayGoBack: damage.mayGoBack }
}

/** Closes the shop, and shows the way back to a backup in its place. */
export async function leaveForRecovery(): Promise<void> {
  await ipcClient.damage.recover()
  location.hash = 'recovery'
  location.reload()
}
