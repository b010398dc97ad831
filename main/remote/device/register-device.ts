import { z } from 'zod'
import { isoNow } from '#main/runtime/index.ts'
import type { DeviceKeyFile } from './device-key.ts'

const issued = z.string().trim().min(1)

const registrationSchema = z.object({
  deviceId: issued,
  companyId: issued,
  apiKey: issued.regex(/^[\x21-\x7e]+$/, 'The device key holds characters that no header can carry.'),
})

/** Stores what the central server issued for this device; from then on it counts as registered. */
export function registerDevice(file: DeviceKeyFile, issuedByServer: unknown): void {
  file.saveDeviceKey({ ...registrationSchema.parse(issuedByServer), registeredAt: isoNow() })
}
