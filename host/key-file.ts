import { closeSync, fsyncSync, mkdirSync, openSync, readdirSync, renameSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

export const MASTER_KEY_BYTES = 32

const KEY_FILE = /^secure-storage(?:-(\d+))?\.key$/

/**
 * The numbers of the data folder's master keys, the newest last. There is one until it had to be replaced; each stays
 * in a file of its own, because what it encrypted is still there.
 */
export function keyNumbers(userData: string): number[] {
  const numbers = namesIn(userData).flatMap(name => {
    const found = KEY_FILE.exec(name)
    return found ? [Number(found[1] ?? 1)] : []
  })
  return numbers.sort((one, other) => one - other)
}

/** On Windows it holds the protected key itself, elsewhere the mark of the keyring's. */
export const keyFile = (userData: string, number: number): string =>
  join(userData, `secure-storage${number === 1 ? '' : `-${number}`}.key`)

/** Writes atomically: after a power cut the file is complete or absent. */
export function writeKeyFile(file: string, content: string): void {
  mkdirSync(dirname(file), { recursive: true })
  const unfinished = `${file}.tmp`
  const handle = openSync(unfinished, 'w', 0o600)
  try {
    writeFileSync(handle, content)
    fsyncSync(handle)
    renameSync(unfinished, file)
    fsyncSync(handle) // on Windows this also flushes the rename
  } finally {
    closeSync(handle)
  }
}

function namesIn(folder: string): string[] {
  try {
    return readdirSync(folder)
  } catch (failure) {
    if (failure instanceof Error && 'code' in failure && failure.code === 'ENOENT') return []
    throw failure
  }
}
