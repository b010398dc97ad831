// no imports: `start.ts` needs this before anything else is loaded

/** Self-checks write to the open database, so an installed build runs them only with a database override. */
export const mayRunSelfChecks = (installed: boolean): boolean =>
  !installed || Boolean(process.env.GANTRIX_STORE_SMOKE_DB)

/** This check needs no window, and takes the place of the ordinary start. */
export const isBulkImportCheck = (installed: boolean): boolean =>
  mayRunSelfChecks(installed) && process.argv.includes('--product-acceptance-bulk-only')

/** Whoever started a self-check reads its exit code; nobody is there to read a dialog. */
export const isSelfCheck = (installed: boolean): boolean =>
  isBulkImportCheck(installed) ||
  (mayRunSelfChecks(installed) && process.argv.some(argument => argument.endsWith('-smoke-test')))
