import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import type { SecureStorage } from '#host/desktop-host.ts'
import { protectText, replaceFile, type StateProtection, unprotectText } from '#main/runtime/index.ts'

const issued = z.string().min(1)

const deviceKeySchema = z.looseObject({
  deviceId: issued,
  companyId: issued,
  /** Secret; goes out as the header "X-Device-Key". */
  apiKey: issued,
  registeredAt: z.string().optional(),
})
/** This device's credentials for the central server. */
export type DeviceKey = z.infer<typeof deviceKeySchema>

export const getKeyFilePath = (
  userDataFolder: string,
  environment: Readonly<Record<string, string | undefined>> = process.env,
): string => environment.ORBIPOS_DEVICE_KEY_PATH || join(userDataFolder, 'device-key.enc')

/** The file of the device key. It is read afresh every time, so that a change counts at once. */
export class DeviceKeyFile {
  readonly path: string
  readonly #protection: StateProtection

  constructor(path: string, secureStorage?: SecureStorage) {
    this.path = path
    this.#protection = { ...(secureStorage && { secureStorage }), keyPath: `${path}.key` }
  }

  saveDeviceKey(deviceKey: DeviceKey): void {
    replaceFile(this.path, protectText(JSON.stringify(deviceKey), this.#protection))
  }

  /** Undefined while the device isn't registered, or its key can't be read. */
  loadDeviceKey(): DeviceKey | undefined {
    try {
      const json = unprotectText(readFileSync(this.path), this.#protection)
      return json === undefined ? undefined : deviceKeySchema.safeParse(JSON.parse(json)).data
    } catch {
      return undefined
    }
  }

  /** Keeps the encryption key. */
  deleteDeviceKey(): void {
    rmSync(this.path, { force: true })
  }
}
