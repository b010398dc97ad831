import type { AuthenticatedUser } from '#contract/access.ts'
import { type Direction, shellLabel, useDirection } from '#renderer/ui/language.ts'
import {
  DEFAULT_BUSINESS_MODE,
  getShellRoute,
  isRouteAccessibleForMode,
  type RouteId,
  resolveAccessibleRouteForMode,
} from './routes.ts'
import { useShellStore } from './shell-store.ts'

type ShellNavigation = {
  readonly direction: Direction
  /** The stored route if the user may open it, else the first one they may. */
  readonly currentRouteId: RouteId
  readonly currentTitle: string
  /** Does nothing for a route that the user can't reach in this mode. */
  navigate(id: RouteId): void
  canAccess(id: RouteId): boolean
}

export function useShellNavigation({ permissions }: Pick<AuthenticatedUser, 'permissions'>): ShellNavigation {
  const direction = useDirection()
  const storedRouteId = useShellStore(state => state.currentRouteId)
  const mode = useShellStore(state => state.businessMode) ?? DEFAULT_BUSINESS_MODE
  const setCurrentRouteId = useShellStore(state => state.setCurrentRouteId)

  const canAccess = (id: RouteId) => isRouteAccessibleForMode(id, permissions, mode)
  const currentRouteId = resolveAccessibleRouteForMode(storedRouteId, permissions, mode)
  return {
    direction,
    currentRouteId,
    currentTitle: shellLabel(getShellRoute(currentRouteId).label, direction),
    navigate(id) {
      if (canAccess(id)) setCurrentRouteId(id)
    },
    canAccess,
  }
}
