import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { accessHandlers, createPhase1Services, recordChange, SYSTEM_USER } from '#main/access/index.ts'
import {
  initializeDiagnosticsRuntime,
  initializeLogger,
  openReadyDatabase,
  RequestRouter,
  registerHandlers,
} from '#main/runtime/index.ts'
import { root } from '../root.ts'
import { type Figure, median } from './figure.ts'

const RECORDS = 10_000
const ROUNDS = 2000
const PAGE = `SELECT "AuditLog".*, "User"."displayName" FROM "AuditLog"
  LEFT JOIN "User" ON "User"."id" = "AuditLog"."actorUserId"
  ORDER BY "AuditLog"."createdAt" DESC, "AuditLog"."seq" DESC LIMIT 25 OFFSET 0`

/** A page of the audit trail as a request, logged and checked, against its two queries alone. */
export async function measureService(): Promise<Figure> {
  const folder = mkdtempSync(join(tmpdir(), 'kolvenpos-bench-'))
  const stopDiagnostics = startDiagnostics(folder)
  const paths = { userDataPath: folder, projectRoot: root, resourcesPath: root }
  const runtime = openReadyDatabase({ installed: false, ...paths })
  const access = createPhase1Services(runtime.client)
  access.bootstrap.seedSystemAccess()
  await access.bootstrap.createAdministrator({
    username: 'owner',
    displayName: 'Owner',
    password: 'for-the-bench',
  })
  runtime.client.transaction(tx => {
    for (let i = 0; i < RECORDS; i++)
      recordChange(tx, {
        actor: SYSTEM_USER,
        action: 'user.update',
        entity: 'User',
        newValue: { i },
      })
  })
  const router = new RequestRouter()
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  registerHandlers(router, accessHandlers(access))

  const connection = new DatabaseSync(runtime.filePath)
  const count = connection.prepare('SELECT count(*) FROM "AuditLog"')
  const page = connection.prepare(PAGE)
  const request = () => router.request('audit:list', {}, () => {})
  const bareQueries = () => [count.get(), page.all()]
  await timesOf(request) // the first rounds run before the code is compiled
  const requests = await timesOf(request)
  const queries = await timesOf(bareQueries)
  connection.close()
  runtime.disconnect()
  stopDiagnostics()
  rmSync(folder, { recursive: true, force: true })
  return {
    name: 'a request in the service process',
    measured: median(requests),
    against: median(queries),
    reference: 'its bare queries',
    unit: 'ms',
    aim: { ratio: 5 },
  }
}

async function timesOf(work: () => unknown): Promise<number[]> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return times
}

function startDiagnostics(userDataFolder: string): () => void {
  initializeLogger(userDataFolder, false)
  return initializeDiagnosticsRuntime({
    userDataFolder,
    version: 'bench',
    production: false,
    backend: { baseUrl: '', timeoutMs: 8000 },
    readDeviceKey: () => undefined,
    environment: {},
  })
}
