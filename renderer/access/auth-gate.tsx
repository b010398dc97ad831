/*
 * Chooses what to show before and after sign-in by the gate state in the shared auth store.
 * Mounting starts the initial checks, whose outcome leads to the setup form, the sign-in form, the
 * workspace or a failure page. The same store is changed from outside React when the session ends,
 * which brings the sign-in form back.
 */
import { type ReactNode, useEffect } from 'react'
import { formatAuthErrorLocalized } from '#bridge/boundary-errors.ts'
import { onSignedOut } from '#bridge/signed-out.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { auth } from './auth-labels.ts'
import { AuthPanel } from './auth-panel.tsx'
import { useAuthStore } from './auth-store.ts'
import { BootstrapPage } from './bootstrap-page.tsx'
import { LoginPage } from './login-page.tsx'
import { useAuth } from './use-auth.ts'

interface AuthGateProps {
  readonly database: DatabaseStatus
  readonly onRefresh: () => void
  /**
   * A function, not ready-made content, so the workspace is built only once there is a user to
   * hand to it.
   */
  readonly children: (user: AuthenticatedUser, logout: () => Promise<void>) => ReactNode
}

/** In a browser, holds back the workspace until sign-in, and again once the session has ended. */
export function AuthGate({ database, onRefresh, children }: AuthGateProps) {
  const t = useT()
  const { gateState, user, error, requestState, initialize, bootstrap, login, logout } = useAuth()
  const form = { error, isSubmitting: requestState === 'submitting' }

  // What onSignedOut returns becomes the effect's cleanup. The effect runs again whenever
  // "initialize" is a new function, which would repeat the startup checks, so that function needs
  // to stay the same between renders.
  useEffect(() => {
    void initialize()
    return onSignedOut(leave)
  }, [initialize])

  switch (gateState) {
    case 'checking':
      return <BusyLine>{t(auth.checkingSetup)}</BusyLine>
    case 'restoring':
      return <BusyLine>{t(auth.restoringSession)}</BusyLine>
    case 'bootstrap-required':
      return <BootstrapPage {...form} onSubmit={bootstrap} />
    case 'login-required':
      return <LoginPage {...form} onSubmit={login} />
    case 'authenticated':
      // If the state says signed in but no user is set, nothing is rendered, so "children" can
      // rely on a user.
      return user && children(user, logout)
    case 'error':
      return (
        <StartFailure
          message={error?.message}
          database={database}
          onRetry={() => {
            // Both are started without waiting: the parent refreshes the database status while the
            // sign-in checks run again.
            onRefresh()
            void initialize()
          }}
        />
      )
  }
}

/**
 * Reads the store directly, as it is called outside rendering. Between the two updates the gate is
 * still "authenticated" but has no user, and that combination renders nothing.
 */
function leave(): void {
  const store = useAuthStore.getState()
  store.setUser(undefined)
  store.setGateState('login-required')
}

interface StartFailureProps {
  readonly message: string | undefined
  readonly database: DatabaseStatus
  readonly onRetry: () => void
}

function StartFailure({ message, database, onRetry }: StartFailureProps) {
  const t = useT()
  const direction = useDirection()
  const body = message ?? formatAuthErrorLocalized('DATABASE_UNAVAILABLE', direction)
  // The database's own message is added only when the database is unavailable and the text differs
  // from the main one, so the same sentence never appears twice.
  const more = database.state === 'unavailable' && database.message !== body && database.message
  return (
    <AuthPanel
      eyebrow={t(auth.databaseUnavailable)}
      title={t(auth.setupNeedsAttention)}
      description={t(auth.setupAttentionDescription)}
    >
      <Alert title={t(auth.unableToOpen)}>
        {body}
        {more && (
          <span dir="ltr" className="mt-1 block font-mono text-tiny">
            {more}
          </span>
        )}
      </Alert>
      <Button size="large" className="w-full" onClick={onRetry}>
        {t(common.retry)}
      </Button>
    </AuthPanel>
  )
}
