export { zatcaCertificates, zatcaConfigurations, zatcaDevices } from './tables.ts'
