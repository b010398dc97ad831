export { salesHandlers } from './handlers.ts'
export { createPhase4Services, type Phase4Services, type SalesOptions } from './services.ts'
export { registerSuspendRefusal } from './tickets/suspend-refusal.ts'
