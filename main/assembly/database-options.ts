import type { DesktopHost } from '#host/desktop-host.ts'
import { syncProductVat } from '#main/catalog/index.ts'
import type { DatabaseOptions } from '#main/runtime/index.ts'

/** Where the database files and the migrations are. */
export const databaseOptions = ({ installed, folders }: DesktopHost): DatabaseOptions => ({
  installed,
  userDataPath: folders.userData,
  projectRoot: folders.application,
  resourcesPath: folders.resources,
  databaseFileOverride: process.env.GANTRIX_STORE_SMOKE_DB,
  syncProductVat,
})
