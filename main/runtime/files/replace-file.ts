import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { moveIntoPlace } from './move-into-place.ts'

/**
 * Replaces a small file as a whole: after a crash there is the old one or the new one, never a torn one. Only
 * its owner may read it; on Windows, which has no modes, the rights of its folder count.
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
