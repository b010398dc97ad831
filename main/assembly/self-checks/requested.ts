// without imports: the start asks before anything else is loaded

/** They write into the open database: an installed build needs one that was named for them. */
export const mayRunSelfChecks = (installed: boolean): boolean =>
  !installed || Boolean(process.env.GANTRIX_STORE_SMOKE_DB)

/** This check needs no window, and takes the place of the ordinary start. */
export const isBulkImportCheck = (installed: boolean): boolean =>
  mayRunSelfChecks(installed) && process.argv.includes('--product-acceptance-bulk-only')
