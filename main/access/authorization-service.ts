import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { currentWebRequest, type Db, requirePermission, requireUser } from '#main/runtime/index.ts'
import { ActingUserRepository } from './acting-user-repository.ts'
import type { DeviceOperator } from './device-operator.ts'
import type { SessionService } from './session-service.ts'

/** Resolves the acting user of the current request. A change of rights applies from the next request on. */
export class AuthorizationService {
  readonly #users: ActingUserRepository
  readonly #sessions: SessionService
  readonly #operator: DeviceOperator

  constructor(db: Db, sessions: SessionService, operator: DeviceOperator) {
    this.#users = new ActingUserRepository(db)
    this.#sessions = sessions
    this.#operator = operator
  }

  getAuthenticatedUser(): AuthenticatedUser | null {
    const userId = this.#sessions.getActiveUserId()
    const user = userId && this.#users.findActive(userId)
    return user || (currentWebRequest() ? null : this.#operator.resolve())
  }

  /** For code outside the handler rows, which check their own permission. */
  requireUser(): AuthenticatedUser {
    return requireUser(this.getAuthenticatedUser())
  }

  requirePermission(key: PermissionKey): AuthenticatedUser {
    return requirePermission(this.getAuthenticatedUser(), key)
  }
}
