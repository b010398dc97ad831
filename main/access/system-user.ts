import type { AuthenticatedUser } from '#contract/access.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'

/** The actor of background work, and of a new shop without accounts. It has no row in "User". */
export const SYSTEM_USER: AuthenticatedUser = {
  id: 'system',
  username: 'system',
  displayName: 'System',
  roles: [{ key: 'administrator', name: 'Administrator' }],
  permissions: [...PERMISSION_KEYS],
}

/** The value for a foreign key to "User": null for the system user. */
export const storedUserId = ({ id }: Pick<AuthenticatedUser, 'id'>): string | null =>
  id === SYSTEM_USER.id ? null : id
