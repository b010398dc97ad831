import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { moveIntoPlace } from './move-into-place.ts'

/**
 * Replaces a small file atomically: a crash leaves the old content or the new. Only its owner may read it; on
 * Windows, which has no modes, the folder's permissions apply.
 */
export function replaceFile(path: string, content: string | Uint8Array, mode = 0o600): void {
  mkdirSync(dirname(path), { recursive: true })
  const next = `${path}.tmp`
  try {
    writeFileSync(next, content, { mode })
    moveIntoPlace(next, path)
  } catch (failure) {
    rmSync(next, { force: true })
    throw failure
  }
}
