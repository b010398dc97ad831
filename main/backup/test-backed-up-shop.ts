/*
 * Starts a shop in a given folder, wires the shop's and the backups' handlers into one router, and
 * returns a test client with the paths and the promise that a test looks at. The shop services and
 * the backup services share one BackgroundJobs and one MissingSales. Closing stops the jobs first,
 * then the reads, and disconnects last. Damaging tables goes through that close, so the file is
 * overwritten only after this start has let go of it.
 */
import { join } from 'node:path'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import {
  AnsweredRequests,
  BackgroundJobs,
  RequestRouter,
  Restart,
  registerHandlers,
} from '#main/runtime/index.ts'
import { spoilTables } from '#main/testing/failing-disk/spoil-pages.ts'
import { testClient } from '#main/testing/test-client.ts'
import { employ } from '#main/testing/test-staff.ts'
import type { ReadDisk } from './disk-room.ts'
import { backupHandlers } from './handlers.ts'
import { MissingSales } from './missing-sales/missing-sales.ts'
import { openShopDatabase } from './missing-sales/open-shop-database.ts'
import { createBackupServices } from './services.ts'

const projectRoot = join(import.meta.dirname, '../..')

/** Closes the shop and overwrites the beginning of these tables. */
export async function damageTables(
  shop: Awaited<ReturnType<typeof openBackedUpShop>>,
  ...names: string[]
): Promise<void> {
  await shop.close()
  spoilTables(shop.file, ...names)
}

/** One start of the shop in a data folder, with its backups. Also for processes that a test kills. */
export async function openBackedUpShop(folder: string, readDisk?: ReadDisk) {
  const database = openShopDatabase({
    installed: false,
    projectRoot,
    resourcesPath: '',
    userDataPath: folder,
  })
  const jobs = new BackgroundJobs()
  const missingSales = new MissingSales(database)
  const services = createShopServices(database.client, {
    jobs,
    userDataFolder: folder,
    onUnknownEInvoices: (tx, count) => missingSales.onUnknownEInvoices(tx, count),
  })
  // Done in a second step because the two need each other: the services take a callback into
  // missingSales, and missingSales follows a function that exists only once the services do.
  missingSales.follow(services.einvoicing.isApartFromKeys)
  if (services.access.bootstrap.status().required) await employ(database.client, { owner: 'administrator' })

  const relaunched = Promise.withResolvers<void>()
  const host = {
    onQuit() {},
    quit() {},
    // Resolves a promise instead of starting anything, so a test can await `relaunched` and then
    // open the same folder again itself.
    relaunch: async () => relaunched.resolve() as never,
  }
  const restart = new Restart(host, false)
  const mirror = join(folder, 'mirror')
  const backup = createBackupServices({
    database,
    jobs,
    restart,
    missingSales,
    findMirror: async () => mirror,
    readDisk,
  })
  const router = new RequestRouter()
  router.resolveActorsWith(() => services.access.authorization.getAuthenticatedUser())
  registerHandlers(router, [...shopHandlers(services), ...backupHandlers(backup)], {
    answered: new AnsweredRequests(database.client),
  })
  return {
    db: database.client,
    file: database.filePath,
    backups: join(folder, 'backups'),
    mirror,
    relaunched: relaunched.promise,
    ...testClient(router),
    async close() {
      await jobs.stop()
      await database.stopReads()
      database.disconnect()
    },
  }
}
