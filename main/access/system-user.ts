import type { AuthenticatedUser } from '#contract/access.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'

/** Acts where no person does: in background work, and while a new shop has no account. It has no row. */
export const SYSTEM_USER: AuthenticatedUser = {
  id: 'system',
  username: 'system',
  displayName: 'System',
  roles: [{ key: 'administrator', name: 'Administrator' }],
  permissions: [...PERMISSION_KEYS],
}

/** What a column that refers to a user holds: nothing for the system user. */
export const storedUserId = ({ id }: Pick<AuthenticatedUser, 'id'>): string | null =>
  id === SYSTEM_USER.id ? null : id

/** The account in whose name sales of the ordering platform are recorded. */
export const ONLINE_PLATFORM_USERNAME = 'online-platform'
