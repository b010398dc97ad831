/*
 * Builds the access services over one database and connects them. The session service,
 * authorization, operator and bootstrap are each created once and shared, so that `AuthService`
 * and the callers work with the same state. This matters most for the session service, which holds
 * the desktop's current token hash in memory: a second set of services starts without it, as after
 * a restart.
 */
import type { Db } from '#main/runtime/index.ts'
import { AuditService } from './audit-service.ts'
import { AuthService } from './auth-service.ts'
import { AuthorizationService } from './authorization-service.ts'
import { BootstrapService } from './bootstrap-service.ts'
import { DeviceOperator } from './device-operator.ts'
import { RoleService } from './role-service.ts'
import { SessionService } from './session-service.ts'
import { createSessionTokenStore, type TokenStoreOptions } from './session-token-store.ts'
import { UserService } from './user-service.ts'

export interface AccessOptions extends TokenStoreOptions {
  /** Somebody has signed in or out, and whoever acts now may have fewer rights. */
  readonly onUserChange?: () => void
}

export type AccessServices = ReturnType<typeof createAccessServices>

/**
 * Without options the desktop's token is kept in memory only.
 */
export function createAccessServices(db: Db, options: AccessOptions = {}) {
  const sessionService = new SessionService(db, createSessionTokenStore(options))
  const operator = new DeviceOperator(db)
  const authorization = new AuthorizationService(db, sessionService, operator)
  const bootstrap = new BootstrapService(db)
  return {
    auth: new AuthService(db, {
      authorization,
      bootstrap,
      operator,
      sessions: sessionService,
      onUserChange: options.onUserChange,
    }),
    authorization,
    audit: new AuditService(db),
    bootstrap,
    role: new RoleService(db),
    sessionService,
    user: new UserService(db),
  }
}
