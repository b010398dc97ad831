/*
 * Puts the sign-in gate in front of the workspace for browsers. System health is loaded above the
 * gate, because the gate needs the database status before anyone has signed in; the same snapshot
 * then goes on to the workspace.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthGate } from '#renderer/access/auth-gate.tsx'
import { useAuthStore } from '#renderer/access/auth-store.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { AuthenticatedWorkspace } from './authenticated-workspace.tsx'
import { type SystemHealth, useSystemHealth } from './system-health.ts'
import { useBusinessTrack } from './use-business-track.ts'

/** The same workspace in a browser, behind a sign-in. */
export function WebApp() {
  const isSignedIn = useAuthStore(state => state.gateState === 'authenticated')
  // Signing in flips this flag, which loads the snapshot again, now with diagnostics.
  const health = useSystemHealth(isSignedIn)
  return (
    <AuthGate database={health.database} onRefresh={health.refresh}>
      {(user, logout) => <Workspace health={health} user={user} logout={logout} />}
    </AuthGate>
  )
}

interface WorkspaceProps {
  readonly health: SystemHealth
  readonly user: AuthenticatedUser
  readonly logout: () => Promise<void>
}

function Workspace({ health, user, logout }: WorkspaceProps) {
  const t = useT()
  // Called here and not in `WebApp`, so the track is read only once the gate renders the
  // workspace.
  const { stored } = useBusinessTrack()
  // After a failed read this shows the reason while the hook keeps trying.
  if (stored.state === 'reading') return <BusyLine>{stored.message ?? t(common.loading)}</BusyLine>
  // "Unchosen" and "restarting" both become null, as this component offers no choice of track.
  const track = stored.state === 'known' ? stored.track : null
  return <AuthenticatedWorkspace health={health} user={user} track={track} onLogout={logout} />
}
