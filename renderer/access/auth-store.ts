/*
 * Keeps the sign-in state that AuthGate renders from, in a store that code outside React can
 * change too. The setters are plain and independent; moving from one state to another is up to the
 * callers.
 */
import { create } from 'zustand'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'

type GateState =
  'checking' | 'bootstrap-required' | 'restoring' | 'login-required' | 'authenticated' | 'error'
type RequestState = 'idle' | 'submitting' | 'success' | 'error'

interface AuthState {
  readonly gateState: GateState
  readonly user: AuthenticatedUser | undefined
  readonly error: DomainErrorPayload | undefined
  readonly requestState: RequestState
  setGateState(gateState: GateState): void
  setUser(user: AuthenticatedUser | undefined): void
  setError(error: DomainErrorPayload | undefined): void
  setRequestState(requestState: RequestState): void
  resetError(): void
}

/** Who is signed in in this browser tab. */
export const useAuthStore = create<AuthState>()(set => ({
  gateState: 'checking',
  user: undefined,
  error: undefined,
  requestState: 'idle',
  // "set" merges, so each setter leaves the other fields alone. Signing in or out therefore takes
  // both this one and setUser.
  setGateState: gateState => set({ gateState }),
  setUser: user => set({ user }),
  setError: error => set({ error }),
  setRequestState: requestState => set({ requestState }),
  // Clears the request state along with the error; gate and user stay.
  resetError: () => set({ error: undefined, requestState: 'idle' }),
}))
