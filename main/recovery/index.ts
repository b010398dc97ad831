export { recoveryHandlers } from './handlers.ts'
export { Recovery } from './recovery.ts'
