import { and, eq } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import { DeviceStateFiles } from '#main/einvoicing/index.ts'
import { zatcaCertificates, zatcaDevices } from '#main/einvoicing/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import type { MovingHost } from './move-file.ts'

/** With it, the hosting goes on signing where this device has stopped. */
export interface DeviceState {
  readonly id: string
  readonly environment: string
  /** Holds the device's private key. */
  readonly json: string
}

/** The states of all devices that issue, or none at all: a chain without its keys could not go on. */
export function readDeviceStates(db: Reader, { folders, secureStorage }: MovingHost): DeviceState[] {
  const files = new DeviceStateFiles(folders.userData, secureStorage)
  // an unlinked device's keys are deleted, and its chain has ended
  const devices = db.select().from(zatcaDevices).where(eq(zatcaDevices.isActive, true)).all()
  return devices.flatMap(({ id, environment, currentIcv }) => {
    const stored = files.loadEncryptedState(id, environment)
    if (stored.kind === 'found') return { id, environment, json: JSON.stringify(stored.state) }
    const hasChain = currentIcv > 0 || isCertified(db, id)
    if (stored.kind === 'missing' && !hasChain) return []
    throw refusal(hostingMessages.invoiceKeysUnreadable)
  })
}

const isCertified = (db: Reader, deviceId: string): boolean =>
  db
    .select({ id: zatcaCertificates.id })
    .from(zatcaCertificates)
    .where(and(eq(zatcaCertificates.deviceId, deviceId), eq(zatcaCertificates.isActive, true)))
    .all().length > 0
