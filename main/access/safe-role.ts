/*
 * Builds the outgoing summary of a role: `seq` is left out, and `storedKeys`, with null read as
 * empty text, becomes a list through `knownPermissionKeys`.
 */
import type { SafeRoleSummary } from '#contract/access.ts'
import type { WholeAnswer } from '#main/runtime/index.ts'
import { knownPermissionKeys } from './permission-keys.ts'
import type { RoleWithPermissions } from './role-repository.ts'

export const mapSafeRole = (role: RoleWithPermissions): WholeAnswer<SafeRoleSummary> => ({
  id: role.id,
  key: role.key,
  name: role.name,
  description: role.description,
  isSystem: role.isSystem,
  isActive: role.isActive,
  permissionKeys: knownPermissionKeys(role.storedKeys ?? ''),
})
