/*
 * Builds the services that reach beyond the counter and turns them into handlers.
 * createOutsideServices picks the members by mode, and outsideHandlers adds handlers for just
 * those that are there. The sync worker is made in both modes.
 */
import {
  centralSyncHandlers,
  createPhoneServer,
  demoViews,
  hostingHandlers,
  liveViews,
  phoneHandlers,
  SyncWorker,
} from '#main/remote/index.ts'
import {
  type DatabaseRuntime,
  type Handler,
  recordDiagnostic,
  resolveBackendConfig,
} from '#main/runtime/index.ts'
import type { Application } from './application.ts'

type OutsideParts = Pick<Application, 'host' | 'cloudMode' | 'jobs' | 'restart' | 'readDeviceKey'>

/**
 * Inferred from the function, so phones and move may be undefined here: cloud mode leaves them
 * out.
 */
export type OutsideServices = ReturnType<typeof createOutsideServices>

/** What the shop has beyond its counter: the central server, the owner's phone and the hosting to which it can move. */
export function createOutsideServices(
  { host, cloudMode, jobs, restart, readDeviceKey: deviceKey }: OutsideParts,
  { client: db, filePath: databasePath }: DatabaseRuntime,
  accountCode: () => string | undefined,
) {
  const sync = new SyncWorker({ db, jobs, backend: resolveBackendConfig(), deviceKey })
  recordDiagnostic('info', 'sync', 'Central sync worker started')
  // In cloud mode sync is the only member, so no phone server is created and outsideHandlers adds
  // no handlers for phones or for a move.
  if (cloudMode) return { sync }
  const phones = createPhoneServer({
    live: liveViews(db),
    demo: demoViews(),
    jobs,
    userDataFolder: host.folders.userData,
    secureStorage: host.secureStorage,
    openPort: host.openPort,
  })
  return { sync, phones, move: { host, restart, deviceKey, databasePath, db, accountCode } }
}

export const outsideHandlers = ({ sync, phones, move }: OutsideServices): readonly Handler[] => [
  ...centralSyncHandlers(sync),
  ...(phones ? phoneHandlers(phones) : []),
  ...(move ? hostingHandlers(move) : []),
]
