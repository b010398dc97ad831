/*
 * Checks which page a user ends up on, given the stored route, the permissions and the mode, and
 * that the route table and the mode menus agree. Expected values rest on the order of the route
 * table, so moving a row there can change them.
 */
import { expect, test } from 'vitest'
import { shellLabel } from '#renderer/ui/language.ts'
import {
  BUSINESS_MODE_CONFIGS,
  getShellRoute,
  listEnabledRoutesForMode,
  needsModeRepair,
  type RouteId,
  resolveAccessibleRoute,
  resolveAccessibleRouteForMode,
  resolveBreadcrumbs,
  routePhaseLabel,
  SHELL_ROUTES,
  trackToBusinessMode,
} from './routes.ts'

/**
 * Lacks 'reports.read', so the dashboard is closed to this user.
 */
const cashier = ['products.read', 'sales.read', 'sales.complete', 'customers.read', 'shifts.read'] as const

// A route needs both the permission and a place in the mode's menu. The cashier may read products,
// but a restaurant has no such page, so the first allowed row, 'register', is shown.
test.each([
  ['dashboard', cashier, 'retail', 'register'],
  ['invoices', cashier, 'retail', 'invoices'],
  ['products', cashier, 'restaurant', 'register'],
  ['tables', cashier, 'restaurant', 'tables'],
  ['tables', cashier, 'retail', 'register'],
  ['users', ['products.read'], 'restaurant', 'menu'],
  ['users', ['products.read'], 'retail', 'products'],
  ['invoices', [], 'retail', 'dashboard'],
] as const)('%s with %j in %s mode shows %s', (stored, permissions, mode, shown) =>
  expect(resolveAccessibleRouteForMode(stored, permissions, mode)).toBe(shown),
)

test('without a mode, permissions alone decide', () => {
  expect(resolveAccessibleRoute('products', cashier)).toBe('products')
  // Here 'menu' wins over 'products' by coming first in the table.
  expect(resolveAccessibleRoute('users', ['products.read'])).toBe('menu')
  expect(resolveAccessibleRoute('users', [])).toBe('dashboard')
})

test('the routes enabled for a retail cashier', () => {
  // In table order, not in the order of the retail list, which puts 'shifts' after 'invoices'.
  expect(listEnabledRoutesForMode(cashier, 'retail').map(({ id }) => id)).toEqual([
    'register',
    'incoming-orders',
    'online',
    'voice',
    'shifts',
    'products',
    'customers',
    'invoices',
  ])
})

test("the track decides the mode, and a stored mode that isn't the track's is repaired", () => {
  expect([null, 'retail', 'cafe'].map(track => trackToBusinessMode(track as 'cafe' | null))).toEqual([
    'retail',
    'retail',
    'restaurant',
  ])
  expect([needsModeRepair('cafe', 'restaurant'), needsModeRepair('cafe', null)]).toEqual([false, true])
})

test('every page is in the menu of a store or a café', () => {
  const inMenus = Object.values(BUSINESS_MODE_CONFIGS).flatMap(({ routes }) => routes)
  // Comparing with an empty list makes a failure name the forgotten routes.
  expect(SHELL_ROUTES.map(({ id }) => id).filter(id => !inMenus.includes(id))).toEqual([])
})

test('a route has a phase label and breadcrumbs', () => {
  expect(routePhaseLabel('accounting', 'ltr')).toBe('Phase 24')
  expect(routePhaseLabel('accounting', 'rtl')).toBe('المرحلة 24')
  expect(resolveBreadcrumbs('invoices').map(({ label }) => shellLabel(label, 'ltr'))).toEqual([
    'Workspace',
    'Finance',
    'Invoices',
  ])
  // The cast gets an unknown id past the compiler to reach the check at run time.
  expect(() => getShellRoute('nowhere' as RouteId)).toThrow('Unknown shell route: nowhere')
})
