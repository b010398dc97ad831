/*
 * Sets up the three built-in roles and the permission keys that each one grants. The administrator
 * gets the whole contract list, the manager a filtered part of it plus some named keys, and the
 * cashier a fixed selection. A key that is added to the contract thus reaches the administrator by
 * itself, but the cashier only once it is named here.
 */
import { PERMISSION_KEYS, type PermissionKey } from '#contract/permissions.ts'

interface SystemRoleDefinition {
  readonly key: string
  readonly name: string
  readonly description: string
  readonly permissionKeys: readonly PermissionKey[]
}

const SESSION: readonly PermissionKey[] = ['auth.login', 'auth.logout', 'auth.session.restore']

/**
 * Leaves out `sales.discount`, `sales.manage` and `sales.return`, which the manager's list names.
 */
const SELLING: readonly PermissionKey[] = [
  'sales.read',
  'sales.complete',
  'sales.cancel',
  'customers.read',
  'printing.read',
  'printing.print',
  'shifts.read',
  'shifts.open',
  'shifts.close',
]

/** Managers may do all that there is to these subjects, what is added to one later too. */
const MANAGED_SUBJECTS: ReadonlySet<string> = new Set([
  ...['products', 'categories', 'brands', 'units', 'inventory', 'purchases', 'suppliers', 'customers'],
  ...['returns', 'cash', 'shifts', 'reports', 'settings', 'zatca', 'backup', 'printing'],
])

/**
 * A key's subject is the text before its first dot, so `auth.session.restore` belongs to `auth`.
 * Subjects outside the set, such as `sales` and `users`, give only the keys named here.
 */
const MANAGING: readonly PermissionKey[] = [
  ...PERMISSION_KEYS.filter(key => MANAGED_SUBJECTS.has(key.slice(0, key.indexOf('.')))),
  'users.read',
  'users.update',
  'roles.read',
  'roles.assign',
  'sales.read',
  'sales.complete',
  'sales.cancel',
  'sales.discount',
  'sales.manage',
  'sales.return',
  'accounting.read',
]

/** Written into every shop's database at each start, whatever was changed there before. */
export const SYSTEM_ROLE_DEFINITIONS: readonly SystemRoleDefinition[] = [
  {
    key: 'administrator',
    name: 'Administrator',
    description: 'Full access to administration, security, and catalog controls.',
    permissionKeys: PERMISSION_KEYS,
  },
  {
    key: 'manager',
    name: 'Manager',
    description:
      'Can review and update operational user and catalog records without changing security policy.',
    permissionKeys: [...SESSION, ...MANAGING],
  },
  {
    key: 'cashier',
    name: 'Cashier',
    description: 'Can operate the register, search products, and complete local sales.',
    permissionKeys: [...SESSION, 'products.read', ...SELLING],
  },
]
