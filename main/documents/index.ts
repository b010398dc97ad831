export { companyProfiles } from './tables.ts'
