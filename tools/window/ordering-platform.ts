import { join } from 'node:path'
import { installTestSecretTool } from '#host/test-secret-tool.ts'
import { DeviceKeyFile, getKeyFilePath } from '#main/remote/index.ts'
import type { TestPlatform } from '#main/testing/platform/test-platform.ts'

/**
 * What an application is started with on this folder to use the platform. It has a keyring, without which no token is
 * stored, and the key of the platform's device, with which orders are delivered durably.
 */
export function environmentForOrdering(platform: TestPlatform, folder: string): Record<string, string> {
  new DeviceKeyFile(getKeyFilePath(folder, {})).saveDeviceKey({ ...platform.device })
  const { environment } = installTestSecretTool(join(folder, 'keyring'))
  return { ...environment, ORBIPOS_ORDERS_URL: platform.url }
}
