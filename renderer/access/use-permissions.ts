import { formatAuthErrorLocalized } from '#bridge/boundary-errors.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { useDirection } from '#renderer/ui/language.ts'

/** The acting user's permissions, for hiding controls and not sending forbidden requests. */
export function usePermissions(actor: AuthenticatedUser) {
  const direction = useDirection()
  const may = (permission: PermissionKey) => actor.permissions.includes(permission)
  /** Throws AUTH_FORBIDDEN in the service's wire format, so that both are displayed alike. */
  const demand = (permission: PermissionKey) => {
    if (may(permission)) return
    const message = formatAuthErrorLocalized('AUTH_FORBIDDEN', direction)
    throw new Error(wireFormOf({ code: 'AUTH_FORBIDDEN', message }))
  }
  return { may, demand }
}
