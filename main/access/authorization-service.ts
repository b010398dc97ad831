import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { currentWebRequest, type Db, requirePermission, requireUser } from '#main/runtime/index.ts'
import { ActingUserRepository } from './acting-user-repository.ts'
import type { SessionService } from './session-service.ts'
import { SYSTEM_USER } from './system-user.ts'

/** Says on whose behalf the request in progress runs. Whatever is written counts for the next one. */
export class AuthorizationService {
  readonly #users: ActingUserRepository
  readonly #sessions: SessionService

  constructor(db: Db, sessions: SessionService) {
    this.#users = new ActingUserRepository(db)
    this.#sessions = sessions
  }

  getAuthenticatedUser(): AuthenticatedUser | null {
    const userId = this.#sessions.getActiveUserId()
    const user = userId && this.#users.findActive(userId)
    return user || (currentWebRequest() ? null : this.resolveDeviceOperator())
  }

  /** Without a session the desktop belongs to the one person of the shop; several have to sign in. */
  resolveDeviceOperator(): AuthenticatedUser | null {
    const [operator, another] = this.#users.listOperatorIds()
    if (!operator) return SYSTEM_USER
    return another ? null : (this.#users.findActive(operator) ?? null)
  }

  /** For work outside the handler rows, which ask for their permission themselves. */
  requireUser(): AuthenticatedUser {
    return requireUser(this.getAuthenticatedUser())
  }

  requirePermission(key: PermissionKey): AuthenticatedUser {
    return requirePermission(this.getAuthenticatedUser(), key)
  }
}
