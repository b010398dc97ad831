import type { SafeUserSummary } from '#contract/access.ts'
import type { UserWithRoles } from './user-repository.ts'

/** What others may see of an account: neither its hash nor its failed sign-ins. */
export const mapSafeUser = (user: UserWithRoles): SafeUserSummary => ({
  id: user.id,
  username: user.username,
  displayName: user.displayName,
  isActive: user.isActive,
  roles: user.roles.map(({ id, key, name, isSystem }) => ({ id, key, name, isSystem })),
  createdAt: user.createdAt,
  updatedAt: user.updatedAt,
  lastLoginAt: user.lastLoginAt,
})
