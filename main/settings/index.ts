export { endOfExpiryWarning } from './expiry-warning.ts'
export { settingsHandlers } from './handlers.ts'
export { createSettingsServices } from './services.ts'
export { uniformVatBps } from './uniform-vat.ts'
