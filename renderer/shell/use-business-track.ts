/*
 * Reads the stored track when the component mounts and lets the user set one. The state leaves
 * "reading" only with a successful answer or a successful choice, so a screen can trust "unchosen"
 * to mean that nothing is stored.
 */
import { useEffect, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'

/**
 * Counted from the failure, not from the start of the read, so two reads never overlap.
 */
const RETRY_MS = 3000

/**
 * `message` is present only after a failed attempt, while the next one is awaited.
 */
type StoredTrack =
  | { readonly state: 'reading'; readonly message?: string }
  | { readonly state: 'unchosen' }
  /** A track was chosen: the application restarts on that track's database. */
  | { readonly state: 'restarting' }
  | { readonly state: 'known'; readonly track: BusinessTrack }

/** The device's business track. A failed read is retried, never taken for "unchosen". */
export function useBusinessTrack() {
  const [stored, setStored] = useState<StoredTrack>({ state: 'reading' })
  const { isBusy, error, run } = useAction()

  useEffect(() => {
    let next: ReturnType<typeof setTimeout>
    let left = false
    async function read() {
      try {
        const { track } = await ipcClient.settings.getTrack()
        if (!left) setStored(track ? { state: 'known', track } : { state: 'unchosen' })
      } catch (failure) {
        // Without this check, a read that fails after the component has gone would start a new
        // timer that nothing clears.
        if (left) return
        const { message } = toAuthError(failure, currentDirection())
        setStored({ state: 'reading', message })
        next = setTimeout(read, RETRY_MS)
      }
    }
    void read()
    // `left` covers a read that is under way, `clearTimeout` one that is still waiting; neither
    // handles both.
    return () => {
      left = true
      clearTimeout(next)
    }
  }, [])

  const choose = (track: BusinessTrack) =>
    run(async () => {
      // Without a restart the choice is known at once, with no second read. If the request
      // rejects, `stored` stays as it was.
      const { restarting } = await ipcClient.settings.setTrack({ track })
      setStored(restarting ? { state: 'restarting' } : { state: 'known', track })
    })
  return { stored, isBusy, error, choose }
}
