/*
 * Moves the shop's database to the hosting in a run that can be repeated: it reads the plan,
 * copies the database into a snapshot, collects the device states, sends both and saves the
 * returned address. The snapshot's name holds the transfer id, so a repeated run finds the same
 * copy.
 */
import { existsSync } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import { moveIntoPlace, openDatabase } from '#main/runtime/index.ts'
import type { DeviceKey } from '../device/device-key.ts'
import { type DeviceState, readDeviceStates } from './device-states.ts'
import { type MovingHost, readPlannedMove, removePlannedMove } from './move-file.ts'
import { notCopied } from './not-copied.ts'
import { provisionWorkspace } from './provision.ts'
import { MAX_SNAPSHOT, writeSnapshot } from './snapshot.ts'
import { saveCloudUrl } from './workspace-file.ts'

/**
 * Carries out the planned move, before anything has opened the database, and returns the workspace's address. After a
 * failure everything is left for the next start, which sends the same snapshot: the hosting may have it already.
 */
export async function finishCloudMigration(
  host: MovingHost,
  readDeviceKey: () => DeviceKey | undefined,
): Promise<string> {
  const { transferId, databasePath, code } = readPlannedMove(host)
  const deviceKey = readDeviceKey()
  if (!deviceKey) throw refusal(hostingMessages.registrationUnreadable)
  const snapshot = join(host.folders.userData, `cloud-snapshot-${transferId}.db`)
  // Only a finished copy gets the name without ".part", so one that is there can be sent again
  // unchanged.
  if (!existsSync(snapshot)) makeSnapshot(databasePath, snapshot)
  // The devices are looked up in the snapshot, so the list fits the database that is sent.
  const devices = devicesIn(snapshot, host)
  if ((await stat(snapshot)).size > MAX_SNAPSHOT) throw refusal(hostingMessages.tooLarge)
  const shop = { transferId, code, devices, database: await readFile(snapshot) }
  const address = await provisionWorkspace(shop, deviceKey.apiKey)
  // Saved before the plan is removed: a stop in between leaves the address, which findWorkspace
  // looks for first.
  saveCloudUrl(host.folders.userData, address, transferId)
  removePlannedMove(host)
  return address
}

function makeSnapshot(databasePath: string, target: string): void {
  const unfinished = `${target}.part`
  try {
    writeSnapshot(databasePath, unfinished)
  } catch (failure) {
    throw notCopied(failure)
  }
  moveIntoPlace(unfinished, target)
}

function devicesIn(snapshot: string, host: MovingHost): DeviceState[] {
  const db = openDatabase(snapshot)
  try {
    return readDeviceStates(db, host)
  } finally {
    // Closed before the caller reads the file's bytes, even if reading the states throws.
    db.close()
  }
}
