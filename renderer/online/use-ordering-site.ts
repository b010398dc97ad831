/*
 * Loads the stored ordering site and offers the actions on it, together with the state that they
 * leave behind: the running task, the last outcome and a new admin login. An action goes through
 * `start`, which names the task, clears the old outcome, and turns a failure into a new one.
 * Actions that change what is stored reload it afterwards, so the screens read the new status from
 * `stored`.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { OnlineSite, PlatformAccount, ProvisionSiteInput, SiteAdminLogin } from '#contract/online.ts'
import { bad, good, type Outcome } from '#renderer/ui/outcome-box.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { errorText } from './site-errors.ts'
import { site as labels } from './site-labels.ts'
import { createdNotice, publishedNotice } from './site-notices.ts'

type Window = 'voice' | 'tables' | 'admin' | 'site'
export type SiteTask = 'create' | 'publish' | 'password' | 'reconnect' | 'account' | Window | `bind ${string}`

export type OrderingSite = ReturnType<typeof useOrderingSite>

/** The ordering site with all that can be done to it, one thing at a time. */
export function useOrderingSite() {
  const { isBusy, run } = useAction()
  // Not cleared when a task ends; the hook returns it only while `isBusy`, so an old name never
  // shows as running.
  const [task, setTask] = useState<SiteTask>()
  const [outcome, setOutcome] = useState<Outcome>()
  // Kept until `forgetLogin` is called; later tasks clear the outcome but not this.
  const [login, setLogin] = useState<SiteAdminLogin | null>(null)

  const showFailure = (failure: unknown) => setOutcome(bad(errorText(failure)))
  const stored = useRequest(async () => {
    try {
      return await ipcClient.onlineSite.status()
    } catch (failure) {
      showFailure(failure)
      // Thrown again so that useRequest learns of the failure too, and doesn't take undefined for
      // a status.
      throw failure
    }
  }, [])

  const start = (task: SiteTask, work: () => Promise<void>) =>
    run(async () => {
      setTask(task)
      setOutcome(undefined)
      // Failures end here as an outcome, so `run` sees the work as completed.
      await work().catch(showFailure)
    })

  return {
    stored,
    outcome,
    task: isBusy ? task : undefined,
    login,
    forgetLogin: () => setLogin(null),
    refresh: () => {
      setOutcome(undefined)
      return stored.reload()
    },
    open: (kind: Window) => start(kind, async () => void (await ipcClient.onlineSite.open(kind))),
    create: (input: ProvisionSiteInput) =>
      start('create', async () => {
        const { admin, menu } = await ipcClient.onlineSite.provision(input)
        // The login and the notice are set before the reload, so they don't have to wait for it.
        setLogin(admin)
        setOutcome(good(createdNotice(menu)))
        await stored.reload()
      }),
    publish: () =>
      start('publish', async () => {
        setOutcome(good(publishedNotice(await ipcClient.onlineSite.syncMenu())))
        await stored.reload()
      }),
    newPassword: () => start('password', async () => setLogin(await ipcClient.onlineSite.resetAdmin())),
    reconnect: () =>
      start('reconnect', async () => {
        await ipcClient.onlineSite.reconnect()
        await stored.reload()
      }),
    bind: ({ id, slug }: OnlineSite) =>
      start(`bind ${slug}`, async () => {
        // An empty id falls back to the slug, so a site without an id can still be named.
        await ipcClient.onlineSite.keepSite(id || slug)
        setOutcome(good(labels.bound))
        await stored.reload()
      }),
    saveAccount: (account: PlatformAccount, onSaved?: () => void) =>
      start('account', async () => {
        await ipcClient.onlineSite.saveAccount(account)
        // Reached only when saving succeeded, and before the reload begins.
        onSaved?.()
        await stored.reload()
      }),
  }
}
