import type { SafeUserSummary } from '#contract/access.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import type { UserWithRoles } from './user-repository.ts'

/** An account without its password hash and its failed sign-ins. */
export const mapSafeUser = (user: UserWithRoles): WholeAnswer<SafeUserSummary> => ({
  id: user.id,
  username: user.username,
  displayName: user.displayName,
  isActive: user.isActive,
  roles: user.roles.map(({ id, key, name, isSystem }) => ({ id, key, name, isSystem })),
  createdAt: user.createdAt,
  updatedAt: user.updatedAt,
  lastLoginAt: user.lastLoginAt,
})
