import { formatAuthErrorLocalized } from '#bridge/boundary-errors.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { useDirection } from '#renderer/ui/language.ts'

/** What the acting user may do, so that a screen offers and sends nothing else. */
export function usePermissions(actor: AuthenticatedUser) {
  const direction = useDirection()
  const may = (permission: PermissionKey) => actor.permissions.includes(permission)
  /** Refuses in the form of the service's own refusals, so that both are shown alike. */
  const demand = (permission: PermissionKey) => {
    if (may(permission)) return
    const message = formatAuthErrorLocalized('AUTH_FORBIDDEN', direction)
    throw new Error(wireFormOf({ code: 'AUTH_FORBIDDEN', message }))
  }
  return { may, demand }
}
