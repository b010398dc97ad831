export { resolveBackendConfig } from './backend-config.ts'
export * from './database/index.ts'
export * from './diagnostics/index.ts'
export { fileStamp } from './files/file-stamp.ts'
export { renameWhenFree } from './files/move-into-place.ts'
export { readKeyFile } from './files/read-key-file.ts'
export { replaceFile } from './files/replace-file.ts'
export { getMachineId } from './machine-id.ts'
export { PROGRAMMING_ERRORS, ProgrammingError } from './programming-error.ts'
export { toDomainErrorPayload, toIpcError } from './requests/boundary.ts'
export { type Handler, handler, type PermissionRule } from './requests/handler.ts'
export { requirePermission, requireUser } from './requests/permission.ts'
export { registerHandlers, safely, unregisterHandlers } from './requests/register-handlers.ts'
export { type Push, type RequestCall, RequestRouter, type ResolveActor } from './requests/request-router.ts'
export {
  currentWebRequest,
  outsideWebRequest,
  runInWebRequest,
  type WebRequestContext,
} from './requests/web-request.ts'
export * from './sync-outbox/index.ts'
export { BackgroundJobs } from './time/background-jobs.ts'
export { isoNow, now, nowMs, replaceClock } from './time/clock.ts'
export { inSlices } from './time/in-slices.ts'
export type { Job } from './time/job.ts'
export { localDay, storableDate } from './time/local-day.ts'
export { waitAtMost } from './time/wait-at-most.ts'
export { buildRendererContentSecurityPolicy } from './window/content-security-policy.ts'
export { findPageFile } from './window/page-files.ts'
