import type { DeviceKey } from '../device/device-key.ts'
import { finishCloudMigration } from './finish-move.ts'
import { hasPendingCloudMigration, type MovingHost } from './move-file.ts'
import { savedCloudUrl } from './workspace-file.ts'

interface WorkspaceSources {
  readonly host: MovingHost
  readonly deviceKey: () => DeviceKey | undefined
  /** Given on the command line. */
  readonly switchAddress: string | undefined
  /** Awaited before a planned move is carried out. */
  readonly beforeMove?: () => Promise<void>
}

/** Where the shop is hosted, after carrying out a planned move. Undefined for one that works on this device. */
export async function findWorkspace(sources: WorkspaceSources): Promise<string | undefined> {
  const { host, deviceKey, switchAddress, beforeMove } = sources
  const known = savedCloudUrl(host.folders.userData) || switchAddress
  if (known) return known
  if (!hasPendingCloudMigration(host)) return undefined
  await beforeMove?.()
  return finishCloudMigration(host, deviceKey)
}
