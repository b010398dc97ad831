/*
 * Takes in a shop that is sent to the hosting and lays it out on disk for the process that will
 * serve it. readReceivedShop checks the shape, then the checksum, then the database itself, and
 * returns the shop with its database decoded in memory. installShop writes from that value into a
 * folder, so it relies on these checks having passed.
 */
import { hash } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { z } from 'zod'
import { DeviceStateFiles } from '#main/einvoicing/index.ts'
import { DATABASE_FILE_NAME, openDatabase } from '#main/runtime/index.ts'
import { branchProfiles } from '#main/settings/tables.ts'
import { stateOfOpen, trackDatabaseFilePath, writeTrackState } from '#main/tracks/index.ts'
import { check } from '../platform/platform-call.ts'
import { temporaryFolder } from '../temporary-folder.ts'

const receivedShopSchema = z.strictObject({
  code: z.string().nullable(),
  transferId: z.string().regex(/^[\da-f]{32}$/),
  snapshot: z.strictObject({
    database: z.base64().transform(text => Buffer.from(text, 'base64')),
    sha256: z.string(),
    zatca: z.array(z.strictObject({ id: z.string(), environment: z.string(), json: z.string() })),
  }),
})
export type ReceivedShop = z.infer<typeof receivedShopSchema>

/** Refuses a shop that arrived incomplete or damaged. */
export function readReceivedShop(body: string): ReceivedShop {
  const { success, data } = receivedShopSchema.safeParse(JSON.parse(body))
  check(success, 'INVALID_REQUEST')
  const { database, sha256 } = data.snapshot
  // The checksum covers the decoded bytes, not the base64 text, and is compared as lowercase hex.
  check(hash('sha256', database) === sha256, 'WRONG_CHECKSUM')
  const file = join(temporaryFolder(), 'received.db')
  writeFileSync(file, database)
  using received = new DatabaseSync(file, { readOnly: true })
  // SQLite answers with the single row "ok" when it finds nothing wrong, otherwise with rows that
  // describe the problems.
  check(received.prepare('PRAGMA integrity_check').get()?.integrity_check === 'ok', 'DAMAGED_DATABASE')
  return data
}

/** Lays the shop out in a data folder, for a process that opens it as it was. */
export function installShop({ snapshot }: ReceivedShop, folder: string): void {
  const deviceDatabase = join(folder, DATABASE_FILE_NAME)
  const arrived = join(temporaryFolder(), DATABASE_FILE_NAME)
  writeFileSync(arrived, snapshot.database)
  // The database itself tells which track it belongs to, and that decides its final path. Only
  // this copy is opened; the installed file is written from the received bytes.
  const db = openDatabase(arrived)
  const track = db.select().from(branchProfiles).all()[0]?.templateLayout ?? 'cafe'
  db.close()
  const file = trackDatabaseFilePath(deviceDatabase, track)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, snapshot.database)
  writeTrackState(deviceDatabase, stateOfOpen(deviceDatabase, track))
  const states = new DeviceStateFiles(folder)
  for (const { id, environment, json } of snapshot.zatca)
    states.saveEncryptedState(id, environment, JSON.parse(json))
}
