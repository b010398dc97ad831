export { invoiceSequences } from './tables.ts'
