import { closeSync, fsyncSync, openSync, renameSync } from 'node:fs'
import { open, rename } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout } from 'node:timers/promises'

/** The error codes on Windows for a file that another program, such as a virus scanner, has open. */
const IN_USE: readonly unknown[] = ['EPERM', 'EACCES', 'EBUSY']
const PAUSES_MS = [10, 20, 40, 80, 160, 320, 640]

/** Renames a finished file over the target. Content and name are flushed to disk when it returns. */
export function moveIntoPlace(finished: string, target: string, platform = process.platform): void {
  const pauses = platform === 'win32' ? PAUSES_MS : []
  const file = whenFree(pauses, () => openSync(finished, 'r+'))
  try {
    fsyncSync(file)
    whenFree(pauses, () => renameSync(finished, target))
    // Windows can't flush a folder, and writes the new name out with the file
    if (platform === 'win32') fsyncSync(file)
    else flushFolder(dirname(target))
  } finally {
    closeSync(file)
  }
}

/** The same for a large file, whose flush takes seconds: other requests run meanwhile. */
export async function moveLargeFileIntoPlace(finished: string, target: string): Promise<void> {
  const file = await whenFreeLater(() => open(finished, 'r+'))
  try {
    await file.sync()
  } finally {
    await file.close()
  }
  await renameWhenFree(finished, target)
  if (process.platform !== 'win32') flushFolder(dirname(target))
}

/** Renames a file that is already flushed. Other requests run while it waits for a target that is in use. */
export const renameWhenFree = (finished: string, target: string): Promise<void> =>
  whenFreeLater(() => rename(finished, target))

async function whenFreeLater<Value>(step: () => Promise<Value>): Promise<Value> {
  for (const pause of process.platform === 'win32' ? PAUSES_MS : []) {
    try {
      return await step()
    } catch (failure) {
      if (!IN_USE.includes(codeOf(failure))) throw failure
      await setTimeout(pause)
    }
  }
  return step()
}

function whenFree<Value>(pauses: readonly number[], step: () => Value): Value {
  for (const pause of pauses) {
    try {
      return step()
    } catch (failure) {
      if (!IN_USE.includes(codeOf(failure))) throw failure
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause)
    }
  }
  return step()
}

function flushFolder(path: string): void {
  const folder = openSync(path, 'r')
  try {
    fsyncSync(folder)
  } catch (failure) {
    if (codeOf(failure) !== 'EINVAL') throw failure // some network drives can't flush a folder
  } finally {
    closeSync(folder)
  }
}

const codeOf = (failure: unknown): unknown => failure instanceof Error && 'code' in failure && failure.code
