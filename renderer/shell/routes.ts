/*
 * Decides which shell routes a user may open and where to send them when the wanted one is closed
 * to them. Two tests count: the permission that a route names in the route table and the route
 * list of the business mode. The listing functions filter the table by these tests, and the
 * resolving ones pick from such a list through `routeAmong`. Phase labels and breadcrumbs come
 * from the same table.
 */
import type { PermissionKey } from '#contract/permissions.ts'
import type { Direction, Label } from '#renderer/ui/language.ts'
import { BUSINESS_MODE_CONFIGS, type BusinessMode } from './business-modes.ts'
import { DEFAULT_ROUTE_ID, NAV_GROUPS, type RouteId, SHELL_ROUTES, type ShellRoute } from './route-table.ts'

export * from './business-modes.ts'
export * from './route-table.ts'

type Permissions = readonly PermissionKey[]

export function getShellRoute(id: RouteId): ShellRoute {
  // Throws for an id missing from the table, so the permission checks throw as well instead of
  // answering false.
  const route = SHELL_ROUTES.find(one => one.id === id)
  if (!route) throw new Error(`Unknown shell route: ${id}`)
  return route
}

export const isRouteVisibleForMode = (id: RouteId, mode: BusinessMode): boolean =>
  BUSINESS_MODE_CONFIGS[mode].routes.includes(id)

const isRouteAccessible = (id: RouteId, permissions: Permissions): boolean =>
  permissions.includes(getShellRoute(id).permission)

/**
 * The mode is tested first, so a route outside it is never looked up in the table.
 */
export const isRouteAccessibleForMode = (
  id: RouteId,
  permissions: Permissions,
  mode: BusinessMode,
): boolean => isRouteVisibleForMode(id, mode) && isRouteAccessible(id, permissions)

const listEnabledRoutes = (permissions: Permissions): ShellRoute[] =>
  SHELL_ROUTES.filter(({ id }) => isRouteAccessible(id, permissions))

/**
 * Filtering keeps the table's order, and that order decides the fallback: the first route left is
 * where `resolveAccessibleRouteForMode` ends up.
 */
export const listEnabledRoutesForMode = (permissions: Permissions, mode: BusinessMode): ShellRoute[] =>
  SHELL_ROUTES.filter(({ id }) => isRouteAccessibleForMode(id, permissions, mode))

/** Returns the route if permitted, else the first permitted one; ignores the business mode. */
export const resolveAccessibleRoute = (id: RouteId, permissions: Permissions): RouteId =>
  routeAmong(listEnabledRoutes(permissions), id)

/** Like `resolveAccessibleRoute`, but only among the routes of this mode. */
export const resolveAccessibleRouteForMode = (
  id: RouteId,
  permissions: Permissions,
  mode: BusinessMode,
): RouteId => routeAmong(listEnabledRoutesForMode(permissions, mode), id)

// a user with no permitted route gets the default one
const routeAmong = (enabled: readonly ShellRoute[], id: RouteId): RouteId =>
  (enabled.find(route => route.id === id) ?? enabled[0])?.id ?? DEFAULT_ROUTE_ID

export const routePhaseLabel = (id: RouteId, direction: Direction): string =>
  `${direction === 'rtl' ? 'المرحلة' : 'Phase'} ${getShellRoute(id).phase}`

type Crumb = { readonly id: string; readonly label: Label; readonly routeId?: RouteId }

export function resolveBreadcrumbs(id: RouteId): Crumb[] {
  const route = getShellRoute(id)
  // Filtering gives a list that can be spread even when no group matches; such a route gets just
  // "Workspace" and itself.
  const group = NAV_GROUPS.filter(one => one.id === route.groupId)
  return [
    { id: 'workspace', label: { en: 'Workspace', ar: 'مساحة العمل' } },
    ...group,
    { id, label: route.label, routeId: id },
  ]
}
