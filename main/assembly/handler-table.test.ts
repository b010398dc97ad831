/*
 * Assembles the handlers once, over temporary folders, a test database and a host with few
 * members, and compares them with the channel table. The tests share this list and look at
 * entries, permissions and registration. None of them sends a request, so host and services need
 * only be complete enough for the handlers to be built.
 */
import { afterAll, expect, test } from 'vitest'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { createBackupServices, MissingSales, Recovery, recoveryHandlers } from '#main/backup/index.ts'
import {
  BackgroundJobs,
  createDatabaseRuntime,
  RequestRouter,
  Restart,
  registerHandlers,
  registerReportHandler,
} from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { openDamageHandlers } from './open-damage.ts'
import { createOutsideServices } from './outside-services.ts'
import { handlerTable } from './services.ts'
import { createShopServices } from './shop-services.ts'

/** The channels that need no signed-in user. A new entry here deserves a second look. */
const OPEN_TO_ALL = [
  'app:open-site',
  'app:runtime-info',
  'app:version',
  'auth:bootstrap:create',
  'auth:bootstrap:status',
  'auth:login',
  'auth:logout',
  'auth:me',
  'auth:restore',
  'damage:find',
  'damage:recover',
  'database:status',
  'database:storage',
  'products:import-template',
  'settings:get-track',
  'support:export',
  'updater:get-state',
  'updater:install-now',
  'updates:get-channel',
]

/**
 * Goes to the parts that deal with the database as a whole, such as backups and recovery. The shop
 * services get a separate test database.
 */
const database = createDatabaseRuntime({
  installed: false,
  userDataPath: temporaryFolder(),
  projectRoot: '.',
})
afterAll(() => database.disconnect())
/**
 * The casts let a host pass that has just these members. Whatever reads another one while the
 * handlers are built finds undefined, and it has to be added here.
 */
const host = {
  version: 'test',
  installed: false,
  folders: { userData: temporaryFolder() } as DesktopHost['folders'],
  onQuit() {},
} as Partial<DesktopHost> as DesktopHost
const jobs = new BackgroundJobs()
const restart = new Restart(host, false)
const application = {
  host,
  cloudMode: false,
  runMode: 'test',
  jobs,
  restart,
  logFile: '',
  readDeviceKey: () => undefined,
} as const
const shop = createShopServices(openTestDatabase(), { jobs })
const handlers = [
  ...handlerTable(application, database, {
    ...shop,
    backup: createBackupServices({ database, jobs, restart, missingSales: new MissingSales(database) }),
    outside: createOutsideServices(application, database, () => undefined),
  }),
  ...openDamageHandlers(database, shop.access, async () => {}),
]

test('every handler stands in the channel table, once, with a permission that the catalog knows', () => {
  const rows = Object.values<ChannelEntry>(channels)
  for (const { entry, permission } of handlers) {
    // toContain compares objects by identity, so a handler must carry the very entry of the table
    // and not an equal copy.
    expect(rows).toContain(entry)
    // Push channels carry messages to the window and take no handler. The second argument names
    // the channel when this fails.
    expect(entry.push, entry.channel).toBeUndefined()
    // What a function decides depends on the request, so there is no key to look up.
    if (typeof permission === 'function' || permission === 'none' || permission === 'any user') continue
    // A permission is one key or a list of them; flat() makes a list of either.
    for (const key of [permission].flat()) expect(PERMISSION_KEYS).toContain(key)
  }
  // A channel with two handlers counts once in the set, which then is smaller than the list.
  expect(new Set(handlers.map(({ entry }) => entry.channel)).size).toBe(handlers.length)
})

test('only the listed channels need no signed-in user', () => {
  const open = handlers.filter(({ permission }) => permission === 'none').map(({ entry }) => entry.channel)
  // sort() goes by character codes, so OPEN_TO_ALL has to be kept in that order as well.
  expect(open.sort()).toEqual(OPEN_TO_ALL)
})

test('every channel has its handler', () => {
  const router = new RequestRouter()
  registerReportHandler(router)
  registerHandlers(router, handlers)
  // in place of all others, when the shop can't open
  registerHandlers(router, recoveryHandlers(new Recovery({ databaseFile: database.filePath, restart })))
  const requests = Object.values<ChannelEntry>(channels).flatMap(({ channel, push }) => (push ? [] : channel))
  // Comparing with an empty list makes a failure print the channels that nobody answers.
  expect(requests.filter(channel => !router.answers(channel))).toEqual([])
})
