/*
 * Turns a request's user, who may be null, into one known to be signed in and, where a key is
 * given, to hold it; otherwise an `AuthDomainError` is thrown.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import type { PermissionKey } from '#contract/permissions.ts'

export function requireUser(user: AuthenticatedUser | null): AuthenticatedUser {
  if (!user) throw new AuthDomainError('AUTH_SESSION_EXPIRED', accessMessages.notSignedIn)
  return user
}

export function requirePermission(user: AuthenticatedUser | null, key: PermissionKey): AuthenticatedUser {
  // A null user fails here as an expired session, before the key is looked at.
  const acting = requireUser(user)
  if (!acting.permissions.includes(key)) throw new AuthDomainError('AUTH_FORBIDDEN')
  return acting
}
