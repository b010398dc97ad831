/*
 * Connects the signed-in user to the shell: it prepares the ticket and purchase for that user,
 * corrects the stored route and business mode, and renders the page for the route inside AppShell.
 * The shell store is the shared state; effects here write corrections to it, and the render reads
 * them back. The page is chosen from a deferred copy of the stored route, so the old page can stay
 * until the new one is ready. The error boundary is keyed by that route, which means a page that
 * crashed doesn't block the next one.
 */
import { Suspense, useDeferredValue, useEffect, useLayoutEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import { startPurchaseOf } from '#renderer/procurement/purchases/new-purchase/purchase-form.ts'
import { holdTicket, releaseTicket } from '#renderer/sales/cart/ticket-hold.ts'
import { startTicketOf } from '#renderer/sales/cart/ticket-owner.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { shellLabel, useDirection, useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { AppShell } from './app-shell.tsx'
import { ErrorBoundary } from './error-boundary.tsx'
import { shellUi } from './labels.ts'
import { ModuleRouter } from './module-router.tsx'
import {
  DEFAULT_ROUTE_ID,
  needsModeRepair,
  resolveAccessibleRoute,
  resolveAccessibleRouteForMode,
  trackToBusinessMode,
} from './routes.ts'
import { useShellStore } from './shell-store.ts'
import { mapShiftStatusToShell } from './shift-summary.ts'
import { showBranch } from './show-branch.ts'
import { showShiftStatus } from './show-shift-status.ts'
import type { SystemHealth } from './system-health.ts'

interface AuthenticatedWorkspaceProps {
  readonly health: SystemHealth
  readonly user: AuthenticatedUser
  readonly track: BusinessTrack | null
  readonly onLogout: () => Promise<void>
}

/** The shell with the current route's page, once user and business track are known. */
export function AuthenticatedWorkspace({ health, user, track, onLogout }: AuthenticatedWorkspaceProps) {
  const t = useT()
  const storedRouteId = useShellStore(state => state.currentRouteId)
  const storedMode = useShellStore(state => state.businessMode)
  // Taken from getState because the setters are just called, not displayed, so no subscription is
  // needed.
  const { setBusinessMode, setCurrentRouteId } = useShellStore.getState()
  // Keep the current page on screen while the next one loads. The first starts from none: React would hold it
  // back for 300 ms once it had shown a fallback.
  const shownRouteId = useDeferredValue(storedRouteId, null)
  useSummaries()
  // before the ticket is held for its new cashier
  useLayoutEffect(() => {
    // Layout effects run before passive ones of the same commit. On mount, both calls therefore
    // come before holdTicket below; a plain useEffect placed after it would reverse that.
    startTicketOf(user.id)
    startPurchaseOf(user.id)
  }, [user.id])
  // Passed directly, so whatever holdTicket returns is what React runs as cleanup on unmount.
  useEffect(holdTicket, [])
  const logout = async () => {
    // Started before onLogout but not awaited, so signing out doesn't wait for its result. A
    // changed password takes the same path.
    void releaseTicket() // afterwards, nobody would be allowed to
    await onLogout()
  }

  useEffect(() => {
    const routeId = resolveAccessibleRoute(storedRouteId, user.permissions)
    // Written only if it differs. The effect depends on storedRouteId, so the write runs it once
    // more, and the comparison ends the cycle once the route is allowed.
    if (routeId !== storedRouteId) setCurrentRouteId(routeId)
  }, [storedRouteId, user.permissions, setCurrentRouteId])

  const mode = trackToBusinessMode(track)
  const isWrongMode = needsModeRepair(track, storedMode)
  useEffect(() => {
    if (isWrongMode) setBusinessMode(mode)
  }, [isWrongMode, mode, setBusinessMode])
  // Holds the shell back until the effect above has corrected the store, so no page is drawn for
  // the wrong mode. It must stay below the hooks, whose number may not change between renders.
  if (isWrongMode) return <BusyLine>KOLVENPOS</BusyLine>

  const { database, diagnostics, version, isRefreshing, refresh } = health
  const loading = <BusyLine className="late">{t(common.loading)}</BusyLine>
  return (
    <AppShell
      database={database}
      diagnostics={diagnostics}
      version={version}
      user={user}
      isRefreshing={isRefreshing}
      onRefresh={refresh}
      onLogout={logout}
    >
      <Suspense fallback={loading}>
        {shownRouteId === null ? (
          loading
        ) : (
          <ErrorBoundary key={shownRouteId} onReset={() => setCurrentRouteId(DEFAULT_ROUTE_ID)}>
            <ModuleRouter
              routeId={resolveAccessibleRouteForMode(shownRouteId, user.permissions, mode)}
              user={user}
              database={database}
              version={version}
              track={track}
              onPasswordChanged={logout}
            />
          </ErrorBoundary>
        )}
      </Suspense>
    </AppShell>
  )
}

/** Keeps the header's shift and branch in the current language. */
function useSummaries(): void {
  const direction = useDirection()
  useEffect(() => {
    // Both summaries are stored as finished text, so a new direction means asking again. If a
    // request fails, a placeholder replaces the old value: the shift as if none were open, the
    // branch as unconfigured.
    const { setShift, setBranch } = useShellStore.getState()
    ipcClient.shifts.current().then(
      status => showShiftStatus(status, direction),
      () => setShift(mapShiftStatusToShell({ currentShift: null }, direction)),
    )
    ipcClient.settings
      .getBranch()
      .then(showBranch, () =>
        setBranch({ name: shellLabel(shellUi.unconfiguredBranch, direction), code: '—' }),
      )
  }, [direction])
}
