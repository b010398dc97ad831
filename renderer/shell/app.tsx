/*
 * Picks the one screen that fills the window. App switches on the state of the stored business
 * track, and once that is known OperatorGate switches on the state of the operator: first setup,
 * sign-in, an error or the workspace. Both switches cover their states without a default branch,
 * so a new state needs its own case here.
 */
import type { ComponentProps } from 'react'
import type { BusinessTrack } from '#contract/business-track.ts'
import { BootstrapPage } from '#renderer/access/bootstrap-page.tsx'
import { LoginPage } from '#renderer/access/login-page.tsx'
import { DamageNotice } from '#renderer/recovery/damage-notice.tsx'
import { useDamage } from '#renderer/recovery/use-damage.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { AuthenticatedWorkspace } from './authenticated-workspace.tsx'
import { useSystemHealth } from './system-health.ts'
import { TrackChoicePage } from './track-choice-page.tsx'
import { useBusinessTrack } from './use-business-track.ts'
import { useDeviceOperator } from './use-device-operator.ts'

/**
 * Shared by the waiting states of both switches, so the text doesn't change when the track is
 * known and the operator check begins.
 */
const WAITING = 'جاري تجهيز مشغّل الجهاز...'

/** The desktop's root: resolves the business track, then the operator, then shows the workspace. */
export function App() {
  const { stored, isBusy, error, choose } = useBusinessTrack()
  switch (stored.state) {
    case 'reading':
      // A failed read also arrives as 'reading', told apart by its message.
      return stored.message ? <Failure>{stored.message}</Failure> : <BusyLine>{WAITING}</BusyLine>
    case 'unchosen':
      return <TrackChoicePage isBusy={isBusy} error={error} onChoose={choose} />
    case 'restarting':
      return <BusyLine>{WAITING}</BusyLine>
    case 'known':
      // OperatorGate, and with it the operator hook, is mounted only from here, so it can count on
      // a known track.
      return <OperatorGate track={stored.track} />
  }
}

function OperatorGate({ track }: { readonly track: BusinessTrack }) {
  const { operator, isBusy, error, bootstrap, login, logout } = useDeviceOperator()
  const user = operator.status === 'ready' ? operator.user : undefined
  // Hooks must run in the same order on each render, so this one stands before the switch and
  // takes a flag. The flag is false until an operator is ready and holds settings.read.
  const health = useSystemHealth(Boolean(user?.permissions.includes('settings.read')))
  switch (operator.status) {
    case 'checking':
      return <BusyLine>{WAITING}</BusyLine>
    case 'bootstrap':
      return <BootstrapPage error={error} isSubmitting={isBusy} onSubmit={bootstrap} />
    case 'sign-in':
      return <SignInPage error={error} isSubmitting={isBusy} onSubmit={login} />
    case 'error':
      return <Failure>{operator.message}</Failure>
    case 'ready':
      return <AuthenticatedWorkspace health={health} user={operator.user} track={track} onLogout={logout} />
  }
}

function SignInPage(form: ComponentProps<typeof LoginPage>) {
  // The damage is looked up from the text of the sign-in error, so the notice follows the latest
  // attempt.
  const damage = useDamage(form.error?.message)
  return <LoginPage {...form} notice={damage && <DamageNotice damage={damage} />} />
}

const Failure = ({ children }: { readonly children: string }) => (
  <p
    role="alert"
    dir="auto"
    className="flex h-full items-center justify-center p-8 text-center text-large text-bad"
  >
    {children}
  </p>
)
