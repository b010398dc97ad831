import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { installTestSecretTool } from '#host/test-secret-tool.ts'
import { DeviceKeyFile, getKeyFilePath } from '#main/remote/index.ts'
import type { TestHosting } from '#main/testing/hosting/test-hosting.ts'

/**
 * What an application is started with on this folder to move to the hosting: a registered device, a keyring, and a home
 * in which its browser trusts the hosting's certificate.
 */
export function environmentForMoving(hosting: TestHosting, folder: string): Record<string, string> {
  new DeviceKeyFile(getKeyFilePath(folder, {})).saveDeviceKey({ ...hosting.device })
  const { environment } = installTestSecretTool(join(folder, 'keyring'))
  const home = join(folder, 'home')
  trust(hosting.certificateFile, join(home, '.pki', 'nssdb'))
  return { ...environment, ...hosting.environment, HOME: home }
}

function trust(certificate: string, store: string): void {
  mkdirSync(store, { recursive: true })
  const certutil = (...args: string[]) => execFileSync('certutil', ['-d', `sql:${store}`, ...args])
  certutil('-N', '--empty-password')
  certutil('-A', '-n', 'hosting', '-t', 'C,,', '-i', certificate)
}
