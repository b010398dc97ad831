/*
 * Works out on mount who is using the desktop application, then follows sign-ins and sign-outs.
 * The state starts as "checking" and moves to first setup, sign-in, a ready user or an error.
 * First setup and login share one path to "ready", while a sign-out may come from the user or from
 * an outside signal.
 */
import { useEffect, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import { onSignedOut } from '#bridge/signed-out.ts'
import type { AuthenticatedUser, BootstrapInput, LoginInput } from '#contract/access.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'

type Operator =
  | { readonly status: 'checking' }
  | { readonly status: 'bootstrap' }
  | { readonly status: 'sign-in' }
  | { readonly status: 'ready'; readonly user: AuthenticatedUser }
  | { readonly status: 'error'; readonly message: string }

/** The desktop's acting user and sign-in state. */
export function useDeviceOperator() {
  const [operator, setOperator] = useState<Operator>({ status: 'checking' })
  const { isBusy, error, run, clearError } = useAction()

  useEffect(() => {
    let left = false
    // Drops answers that arrive after the component has gone.
    const show = (next: Operator) => {
      if (!left) setOperator(next)
    }
    resolveOperator().then(show, async failure => {
      // Read before the wait below, so the message is in the language in use when the failure
      // came.
      const direction = currentDirection()
      // the sign-in page shows the way on, and signing in may still work
      const isDamaged = await ipcClient.damage.find().catch(() => null)
      // If the search for damage itself fails, that counts as none found, and the first failure is
      // the one reported.
      show(
        isDamaged
          ? { status: 'sign-in' }
          : { status: 'error', message: toAuthError(failure, direction).message },
      )
    })
    const stopListening = onSignedOut(() => show({ status: 'sign-in' }))
    return () => {
      left = true
      stopListening()
    }
  }, [])

  // The state changes only once the request has returned a user, so a refused login leaves the
  // sign-in page in place.
  const enter = (request: () => Promise<AuthenticatedUser>) =>
    run(async () => setOperator({ status: 'ready', user: await request() }))
  return {
    operator,
    isBusy,
    error,
    bootstrap: (form: BootstrapInput) => enter(() => ipcClient.auth.bootstrap(form)),
    login: (form: LoginInput) => enter(() => ipcClient.auth.login(form)),
    async logout() {
      // Comes first: if it rejects, the user stays signed in on screen too. An old error is then
      // cleared so that it doesn't reappear on the sign-in page.
      await ipcClient.auth.logout()
      clearError()
      setOperator({ status: 'sign-in' })
    },
  }
}

async function resolveOperator(): Promise<Operator> {
  // The order matters: a restored session wins over everything else, and the current user is asked
  // for only when no first setup is required.
  const restored = await ipcClient.auth.restore()
  if (restored) return { status: 'ready', user: restored }
  if ((await ipcClient.auth.getBootstrapStatus()).required) return { status: 'bootstrap' }
  const user = await ipcClient.auth.me()
  // The `system` user doesn't count as someone who has signed in, so it leads to the sign-in page
  // just as no user does.
  return user && user.id !== 'system' ? { status: 'ready', user } : { status: 'sign-in' }
}
