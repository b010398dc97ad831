/*
 * Opens a whole shop in a temporary folder, without a window, for measuring. Requests go through
 * the same router, handlers and services as in the application, while the raw connection reaches
 * the same database file beside them. Whoever opens a shop must close it, which stops the jobs,
 * closes both connections and removes the folder.
 */
import { randomUUID } from 'node:crypto'
import { closeSync, copyFileSync, fsyncSync, mkdtempSync, openSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { rowOf } from '#contract/channels.ts'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import {
  AnsweredRequests,
  BackgroundJobs,
  initializeDiagnosticsRuntime,
  initializeLogger,
  openReadyDatabase,
  RequestRouter,
  registerHandlers,
} from '#main/runtime/index.ts'
import { root } from '../root.ts'

export type BenchShop = Awaited<ReturnType<typeof openBenchShop>>

export const OWNER = { username: 'owner', displayName: 'Owner', password: 'for-the-bench' }

/**
 * A shop's services with the application's logging and validation, plus a raw connection to its database. It is a
 * new shop, or works on a copy of the file given, such as `await ensureBigShop()`. The owner is signed in.
 */
export async function openBenchShop(copyOf?: string) {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  const file = join(folder, 'shop.db')
  // The copy must be in place before openReadyDatabase opens this path.
  if (copyOf) copyToDisk(copyOf, file)
  const jobs = new BackgroundJobs()
  const stopDiagnostics = startDiagnostics(folder, jobs)
  const paths = { userDataPath: folder, projectRoot: root, resourcesPath: root }
  const runtime = openReadyDatabase({ installed: false, databaseFileOverride: file, ...paths })
  const services = createShopServices(runtime.client, { jobs, userDataFolder: folder })
  const { access } = services
  // A new shop has no users yet, so its owner is created here. A copy already has one with the
  // same credentials and signs in below, once the handlers are registered.
  if (!copyOf) await access.bootstrap.createAdministrator(OWNER)
  const router = new RequestRouter()
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  registerHandlers(router, shopHandlers(services), { answered: new AnsweredRequests(runtime.client) })
  if (copyOf) await router.request('auth:login', OWNER, () => {})
  const bare = new DatabaseSync(runtime.filePath)
  bare.exec('PRAGMA foreign_keys = ON; PRAGMA synchronous = FULL')
  return {
    db: runtime.client,
    accounting: services.accounting,
    bare,
    // Channels that take a key get a fresh one per call, so repeating a payload counts as a new
    // request and not as a retry of the last.
    request: <Answer>(channel: string, payload: unknown) =>
      router.request(channel, payload, () => {}, rowOf(channel)?.takesKey && randomUUID()) as Promise<Answer>,
    async close() {
      // Jobs may still use the database, so they are awaited before the connections close. The
      // folder goes last, since Windows doesn't delete open files.
      await jobs.stop()
      bare.close()
      runtime.disconnect()
      stopDiagnostics()
      rmSync(folder, { recursive: true, force: true })
    },
  }
}

export function copyToDisk(source: string, target: string): void {
  copyFileSync(source, target)
  flushToDisk(target)
}

/** Waits for the disk, or the first commits would wait behind the file's pages. */
export function flushToDisk(file: string): void {
  // Opened for writing as well, because Windows flushes a file only through a handle that may
  // write. This mode neither creates nor empties the file.
  const opened = openSync(file, 'r+')
  fsyncSync(opened)
  closeSync(opened)
}

function startDiagnostics(userDataFolder: string, jobs: BackgroundJobs): () => void {
  initializeLogger(userDataFolder, false)
  return initializeDiagnosticsRuntime({
    userDataFolder,
    jobs,
    version: 'bench',
    production: false,
    backend: { baseUrl: '', timeoutMs: 8000 },
    readDeviceKey: () => undefined,
    environment: {},
  })
}
