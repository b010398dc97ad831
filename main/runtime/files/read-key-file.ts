import { readFileSync, renameSync } from 'node:fs'
import { nowMs } from '../time/clock.ts'

/**
 * The key in a file, or nothing where a new one may be made. A new key closes every text of the old one for
 * good: so a file without a usable key is kept aside, and one that can't be read fails.
 */
export function readKeyFile<Key>(path: string, keyIn: (content: Buffer) => Key | undefined): Key | undefined {
  const content = readIfThere(path)
  const key = content && keyIn(content)
  if (content && !key) renameSync(path, `${path}.unusable-${nowMs()}`)
  return key
}

function readIfThere(path: string): Buffer | undefined {
  try {
    return readFileSync(path)
  } catch (failure) {
    if (failure instanceof Error && 'code' in failure && failure.code === 'ENOENT') return undefined
    throw failure
  }
}
