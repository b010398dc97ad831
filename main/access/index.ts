export { accessHandlers } from './handlers.ts'
export { keepSessionsEnded } from './keep-sessions-ended.ts'
export { hashPassword, verifyPassword } from './password.ts'
export { type Change, recordChange } from './record-change.ts'
export { RoleRepository } from './role-repository.ts'
export {
  type AccessOptions,
  type AccessServices,
  createAccessServices,
  createAccessServices as createPhase1Services,
} from './services.ts'
export { SessionRepository } from './session-repository.ts'
export { BROWSER_SESSION_MS } from './session-service.ts'
export { hashToken } from './session-token.ts'
export { SYSTEM_USER, storedUserId } from './system-user.ts'
export { UserRepository } from './user-repository.ts'
