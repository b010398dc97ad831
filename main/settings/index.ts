export { copyBranch, copyInvoiceNumbers, copySystemSettings } from './copy-settings.ts'
export {
  documentNumbers,
  type GivenNumbers,
  givenNumbers,
  goOnAbove,
  keepNumbersGoing,
} from './document-numbering.ts'
export { endOfExpiryWarning } from './expiry-warning.ts'
export { settingsHandlers } from './handlers.ts'
export { noteRestored, restoredAt } from './restored-at.ts'
export { createSettingsServices, createSettingsServices as createPhase15Services } from './services.ts'
export { uniformVatBps } from './uniform-vat.ts'
