import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { z } from 'zod'
import { ONLINE_STATUSES, type OnlineOrderMapping, type OnlineStatus } from '#contract/online.ts'
import { restaurantOrderStatusSchema } from '#contract/restaurant.ts'
import { inSlices, isoNow, moveLargeFileIntoPlace } from '#main/runtime/index.ts'
import { readStoredObject, storedSettingsSchema } from './stored-settings.ts'

/** A kitchen status that the platform hasn't accepted yet. */
export interface PendingPush {
  readonly onlineOrderId: string
  readonly status: OnlineStatus
  readonly attempts: number
  readonly nextAttemptAt: string
  readonly lastError: string | null
}

const optional = z.string().nullable().catch(null)

/** What the work on a record relies on. */
const mappingSchema = z.object({
  onlineOrderId: z.string(),
  kitchenOrderId: z.string(),
  items: z.array(z.object({ productName: z.string(), quantity: z.int(), lineTotalCents: z.int() })),
  paymentStatus: z.string(),
  onlineStatus: z.enum(ONLINE_STATUSES),
  posStatus: restaurantOrderStatusSchema,
})
const pushSchema = z.object({
  onlineOrderId: z.string(),
  status: z.enum(ONLINE_STATUSES),
  attempts: z.int(),
  nextAttemptAt: z.string(),
})
const isMapping = (value: unknown): value is OnlineOrderMapping => mappingSchema.safeParse(value).success
const isPush = (value: unknown): value is PendingPush => pushSchema.safeParse(value).success

/** What can't be read counts as absent. */
const storedSchema = z.object({
  version: z.int().catch(1),
  ...storedSettingsSchema.shape,
  /** The server to which the shop was first connected then. */
  connectedTo: optional,
  connectedSince: optional,
  cursor: optional,
  pageCursor: optional,
  pageLatest: optional,
  pendingPushes: z
    .array(z.unknown())
    .catch([])
    .transform(found => found.filter(isPush)),
  lastPullAt: optional,
  lastPushAt: optional,
  lastError: optional,
  lastErrorAt: optional,
  /** Newest first. */
  mappings: z
    .array(z.unknown())
    .catch([])
    .transform(found => found.filter(isMapping)),
})
export type StoredConnection = z.infer<typeof storedSchema>

/** With the fields that we don't know. A damaged file ends the connection, and the shop must hear why no order comes. */
export function readStore(path: string): StoredConnection {
  const found = readStoredObject(path)
  const read = storedSchema.loose().parse(found ?? {})
  // earlier versions didn't note it
  const isNoted = !found || 'connectedTo' in found || read.tokenCipher === null
  const stored = isNoted ? read : { ...read, connectedTo: read.serverUrl }
  if (found || !existsSync(path)) return stored
  return { ...stored, lastError: 'CONNECTION_DAMAGED', lastErrorAt: isoNow() }
}

/** Other requests run meanwhile: the records make several megabytes. */
export async function writeStore(path: string, stored: StoredConnection): Promise<void> {
  await mkdir(dirname(path), { recursive: true })
  const next = `${path}.tmp`
  await writeFile(next, textOf(stored), { mode: 0o600 })
  await moveLargeFileIntoPlace(next, path)
}

async function* textOf({ mappings, ...fields }: StoredConnection): AsyncGenerator<string> {
  yield `${JSON.stringify(fields, null, 2).slice(0, -'\n}'.length)},\n  "mappings": [`
  let separator = ''
  for await (const slice of inSlices(mappings, 50)) {
    const list = JSON.stringify({ mappings: slice }, null, 2)
    yield separator + list.slice('{\n  "mappings": ['.length, -'\n  ]\n}'.length)
    separator = ','
  }
  yield '\n  ]\n}'
}
