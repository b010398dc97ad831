export type { ZatcaManager } from './devices/manager.ts'
export { DeviceStateFiles } from './devices/state-files.ts'
export { eInvoicingHandlers } from './handlers.ts'
export { createEInvoicingServices, type EInvoicingOptions } from './services.ts'
