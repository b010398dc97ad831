import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { currentWebRequest, type Db, requirePermission, requireUser } from '#main/runtime/index.ts'
import { ActingUserRepository } from './acting-user-repository.ts'
import type { DeviceOperator } from './device-operator.ts'
import type { SessionService } from './session-service.ts'

/** Says on whose behalf the request in progress runs. Whatever is written counts for the next one. */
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

  /** For work outside the handler rows, which ask for their permission themselves. */
  requireUser(): AuthenticatedUser {
    return requireUser(this.getAuthenticatedUser())
  }

  requirePermission(key: PermissionKey): AuthenticatedUser {
    return requirePermission(this.getAuthenticatedUser(), key)
  }
}
