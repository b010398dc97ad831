export { readBackupIndex, resolveBackupsDirectory } from './backup-index.ts'
export { branchProfiles, systemSettings } from './tables.ts'
export { uniformVatBps } from './uniform-vat.ts'
