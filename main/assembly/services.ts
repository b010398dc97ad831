/*
 * Builds everything that answers requests for the open database and hands the router one flat
 * table of handlers. The shop services come first, since backup, the outside services and the
 * handlers depend on them or on what is linked to them. On the way `application` receives the
 * access services, the print runner and the phone server, so code that holds only `application`
 * can reach them. Registration is the last step, so a failure before it leaves the router without
 * these handlers.
 */
import {
  type BackupServices,
  backupHandlers,
  backupMirrorRoot,
  createBackupServices,
  MissingSales,
} from '#main/backup/index.ts'
import type { DatabaseRuntime, Handler } from '#main/runtime/index.ts'
import { AnsweredRequests, keepStatisticsFresh, registerHandlers } from '#main/runtime/index.ts'
import { supportHandlers } from '#main/support/index.ts'
import { otherTrackDatabases, trackHandlers } from '#main/tracks/index.ts'
import { updateStatusText, updatesHandlers } from '#main/updates/index.ts'
import type { Application } from './application.ts'
import { exportTestFolder } from './environment.ts'
import { createFirstCloudAdministrator } from './first-cloud-administrator.ts'
import { lostKeyHandlers } from './lost-key.ts'
import { openDamageHandlers } from './open-damage.ts'
import { createOutsideServices, type OutsideServices, outsideHandlers } from './outside-services.ts'
import { runtimeHandlers } from './runtime-handlers.ts'
import { requestedSelfChecks } from './self-checks/index.ts'
import { createShopServices, type ShopServices, shopHandlers } from './shop-services.ts'
import { leaveForRecovery } from './start-recovery.ts'

/** Builds the services on the working database and registers their handlers. */
export async function assembleServices(application: Application, database: DatabaseRuntime): Promise<void> {
  const { cloudMode, host, jobs, openTrack, restart, router } = application
  // With a separate device runtime, its file is the one from which the other tracks are found;
  // without one, the working database stands in.
  const deviceDatabase = (application.deviceRuntime ?? database).filePath
  // The two need each other: the shop services report unknown e-invoices to `missingSales`, and it
  // needs a function that only the finished services have. So it is built first and linked by
  // `follow` afterwards.
  const missingSales = new MissingSales(database, otherTrackDatabases(deviceDatabase, database.filePath))
  const services = createShopServices(database.client, {
    jobs,
    onUnknownEInvoices: (tx, count) => missingSales.onUnknownEInvoices(tx, count),
    getBusinessTrack: () => application.openTrack,
    appVersion: host.version,
    secureStorage: host.secureStorage,
    userDataFolder: host.folders.userData,
    findDocumentsFolder: host.folders.documents,
    exportTestFolder: exportTestFolder(host.installed),
    temporaryFolder: host.folders.temporary,
    // nobody sits at the machine of a hosted shop
    ...(!cloudMode && {
      printing: host.printing,
      dialogs: host.dialogs,
      // The arrow functions keep `host` as `this`, which a bare method reference would lose.
      openFile: path => host.openFile(path),
      openInBrowser: address => host.openInBrowser(address),
      openWebWindow: window => host.openWebWindow(window),
    }),
  })
  missingSales.follow(services.einvoicing.isApartFromKeys)
  // the mirror keeps a few copies. A hosting machine has one for all its shops, and a self-check's throwaway shop
  // would push out the copies of the real one
  const mayMirror = !cloudMode && requestedSelfChecks(host.installed).length === 0
  const backup = createBackupServices({
    database,
    jobs,
    restart,
    missingSales,
    findMirror: mayMirror ? () => backupMirrorRoot(host, openTrack) : undefined,
  })
  const outside = createOutsideServices(application, database, services.online.site.accountCode)
  keepStatisticsFresh(database.client, jobs)
  const { access } = services
  application.accessServices = access
  application.printRunner = services.documents.runner
  application.phoneServer = outside.phones
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  // Awaited before the handlers are registered, so `canCreateAdministrator` is set by the time
  // they can be called. Outside cloud mode the field is left as it was.
  if (cloudMode) application.canCreateAdministrator = await createFirstCloudAdministrator(access)

  const answered = new AnsweredRequests(database.client)
  answered.forgetOld(jobs)
  const handlers = [
    ...handlerTable(application, database, { ...services, backup, outside }),
    ...openDamageHandlers(database, access, () => leaveForRecovery(application)),
  ]
  registerHandlers(router, handlers, {
    answered,
    onActivity: () => services.accounting.passes.notify(),
  })
}

/** The handler rows of all subsystems. A new subsystem adds its rows here. */
export const handlerTable = (
  application: Omit<Application, 'router' | 'jobs'>,
  database: DatabaseRuntime,
  services: ShopServices & { readonly backup: BackupServices; readonly outside: OutsideServices },
): readonly Handler[] => [
  ...runtimeHandlers(application, database),
  ...lostKeyHandlers(application.host, database.client),
  ...shopHandlers(services),
  ...backupHandlers(services.backup),
  ...outsideHandlers(services.outside),
  ...supportHandlers({
    ...application,
    databasePath: database.filePath,
    // Read at call time, because the spread above copies `application` as it is now, and an
    // updater set later wouldn't show in that copy.
    updateStatus: () => updateStatusText(application.updater),
  }),
  ...updatesHandlers(application.host, () => application.updater),
  ...trackHandlers(application, (application.deviceRuntime ?? database).filePath),
]
