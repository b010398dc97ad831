import { readFileSync } from 'node:fs'
import { keepAside } from './keep-aside.ts'

/**
 * Returns the key in a file, or undefined if the caller may create a new one. A new key makes all that the old one
 * encrypted unreadable, so a file without a valid key is kept aside, and a read error throws.
 */
export function readKeyFile<Key>(path: string, keyIn: (content: Buffer) => Key | undefined): Key | undefined {
  const content = readIfThere(path)
  const key = content && keyIn(content)
  if (content && !key) keepAside(path)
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
