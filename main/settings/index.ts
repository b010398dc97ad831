export { endOfExpiryWarning } from './expiry-warning.ts'
export { settingsHandlers } from './handlers.ts'
export { createPhase15Services } from './services.ts'
export { uniformVatBps } from './uniform-vat.ts'
