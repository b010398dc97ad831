export { fillCompanyProfile } from './configuration/fill-company-profile.ts'
export { copyCompanyProfile, requireCompanyRecord } from './configuration/records.ts'
export { documentsHandlers } from './handlers.ts'
export { refusingHostFailures } from './output/host-refusal.ts'
export type { PrintRunner } from './output/print-runner.ts'
export { fileRefusal, writeWholeFile } from './output/write-whole-file.ts'
export {
  createDocumentsServices,
  createDocumentsServices as createPhase5Services,
  type DocumentsOptions,
} from './services.ts'
