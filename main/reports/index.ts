export { reportsHandlers } from './handlers.ts'
export { createReportsServices, type ReportsOptions, type ReportsServices } from './services.ts'
