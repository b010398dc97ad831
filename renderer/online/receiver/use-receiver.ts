/*
 * Loads the receiver's status and its orders, keeps what is typed into the form, and offers the
 * actions save, test and syncNow. The three go through start, which runs the work, shows its
 * outcome and then reloads both requests.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { PollResult } from '#contract/online.ts'
import { syncReason } from '#renderer/remote/sync-reasons.ts'
import type { Label } from '#renderer/ui/language.ts'
import { bad, good, type Outcome } from '#renderer/ui/outcome-box.tsx'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { receiver } from './receiver-labels.ts'

/** The connection to the orders server, and what is typed into its form. */
export function useReceiver(mayListOrders: boolean) {
  const status = useRequest(() => ipcClient.onlineOrders.status(), [])
  // Resolves to an empty list without a call when listing isn't allowed, so the hook still runs on
  // each render as React needs.
  const orders = useRequest(async () => (mayListOrders ? await ipcClient.onlineOrders.list() : []), [])
  // undefined until it is edited, so that a reload never overwrites what was typed
  const [typedAddress, setAddress] = useState<string>()
  const [token, setToken] = useState('')
  const [outcome, setOutcome] = useState<Outcome>()
  const { isBusy, run } = useAction()
  // Only undefined falls through to the saved address. A field that the user emptied stays empty
  // and doesn't jump back.
  const address = typedAddress ?? status.value?.serverUrl ?? ''

  // Work that returns a bad outcome still leads to a reload, but work that throws skips both the
  // reload and the callback, so typed text survives a failed save.
  const start = (work: () => Promise<Outcome>, onReloaded?: () => void) =>
    run(async () => {
      setOutcome(undefined)
      try {
        setOutcome(await work())
        await Promise.all([status.reload(), orders.reload()])
        // Runs after the reload so that a cleared address field falls back to the address just
        // saved and not to the old one.
        onReloaded?.()
      } catch (failure) {
        setOutcome(bad(refusalLabel(failure)))
      }
    })

  const save = (change: { readonly enabled?: boolean } = {}) =>
    start(
      async () => {
        // The field never shows the saved token, so a blank one is left out of the request instead
        // of being sent as an empty token.
        const newToken = token.trim()
        await ipcClient.onlineOrders.saveSettings({
          ...change,
          serverUrl: address.trim() || null,
          ...(newToken && { token: newToken }),
        })
        return good(receiver.saved)
      },
      () => {
        // what was typed meanwhile stays
        setToken(now => (now === token ? '' : now))
        // Compares with the text as it was when the save began: if "ab" was saved and "abc" is
        // there now, "abc" stays.
        setAddress(now => (now === typedAddress ? undefined : now))
      },
    )

  return {
    status: status.value,
    orders: orders.value ?? [],
    address,
    setAddress,
    token,
    setToken,
    isBusy,
    outcome,
    save,
    test: () => start(async () => outcomeOf(await ipcClient.onlineOrders.test(), receiver.connectionWorks)),
    syncNow: () => start(async () => outcomeOf(await ipcClient.onlineOrders.syncNow(), receiver.synced)),
  }
}

/**
 * Test and sync can answer with a failure instead of throwing. Its message is then turned into a
 * readable reason.
 */
const outcomeOf = ({ ok, message }: Pick<PollResult, 'ok' | 'message'>, success: Label): Outcome =>
  ok ? good(success) : bad(syncReason(message))
