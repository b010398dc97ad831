/*
 * Moves the shared auth store through its states as calls to `ipcClient` succeed or fail.
 * `gateState` tells how far the session check or sign-in has come, and `requestState` follows a
 * submitted form. The actions live outside the hook and reach the store through `getState`, so
 * they stay the same functions on each render.
 */
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser, BootstrapInput, LoginInput } from '#contract/access.ts'
import { currentDirection } from '#renderer/ui/language.ts'
import { useAuthStore } from './auth-store.ts'

const screenError = (failure: unknown) => toAuthError(failure, currentDirection())

async function initialize(): Promise<void> {
  const store = useAuthStore.getState()
  store.setGateState('checking')
  store.resetError()
  try {
    if ((await ipcClient.auth.getBootstrapStatus()).required) {
      store.setGateState('bootstrap-required')
      return
    }
    store.setGateState('restoring')
    const user = await ipcClient.auth.restore()
    if (user) store.setUser(user)
    // Comes after `setUser`, so that whoever reacts to 'authenticated' finds a user in the store.
    store.setGateState(user ? 'authenticated' : 'login-required')
  } catch (failure) {
    store.setError(screenError(failure))
    store.setGateState('error')
  }
}

/**
 * Catches the failure instead of passing it on: the promise resolves either way, and the gate
 * stays where it was.
 */
async function enter(request: () => Promise<AuthenticatedUser>): Promise<void> {
  const store = useAuthStore.getState()
  store.resetError()
  store.setRequestState('submitting')
  try {
    store.setUser(await request())
    store.setRequestState('success')
    store.setGateState('authenticated')
  } catch (failure) {
    store.setRequestState('error')
    store.setError(screenError(failure))
  }
}

const bootstrap = (form: BootstrapInput) => enter(() => ipcClient.auth.bootstrap(form))
const login = (form: LoginInput) => enter(() => ipcClient.auth.login(form))

async function logout(): Promise<void> {
  // Not caught: if it fails, the store keeps the user and the caller gets the error.
  await ipcClient.auth.logout()
  const store = useAuthStore.getState()
  store.setUser(undefined)
  store.setRequestState('idle')
  store.setGateState('login-required')
}

/** A browser's auth state and actions: session check, first administrator, sign-in and sign-out. */
export function useAuth() {
  const { gateState, user, error, requestState } = useAuthStore()
  return { gateState, user, error, requestState, initialize, bootstrap, login, logout }
}
