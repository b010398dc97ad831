import { type Stats, statSync } from 'node:fs'
import { nowMs } from '#main/runtime/index.ts'
import type { DeviceKey, DeviceKeyFile } from './device-key.ts'

const RETRY_MS = 30_000

/**
 * Caches the device key for frequent callers. The file is read again when it changes, and periodically while it
 * can't be read, as the machine's keyring may still be locked.
 */
export function watchDeviceKey(file: DeviceKeyFile): () => DeviceKey | undefined {
  let seen: Stats | undefined
  let deviceKey: DeviceKey | undefined
  let readAt = 0
  return () => {
    const stats = statsOf(file.path)
    const changed = stats?.mtimeMs !== seen?.mtimeMs || stats?.size !== seen?.size || stats?.ino !== seen?.ino
    if (changed || (stats && !deviceKey && Math.abs(nowMs() - readAt) > RETRY_MS)) {
      seen = stats
      readAt = nowMs()
      deviceKey = stats && file.loadDeviceKey()
    }
    return deviceKey
  }
}

function statsOf(path: string): Stats | undefined {
  try {
    return statSync(path, { throwIfNoEntry: false })
  } catch {
    return undefined // a folder that can't be searched
  }
}
