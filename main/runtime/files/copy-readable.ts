import { type FileHandle, open, rm } from 'node:fs/promises'
import { moveLargeFileIntoPlace } from './move-into-place.ts'

const BLOCK = 4096
const AT_ONCE = 256 * BLOCK

/** Copies what can still be read of a file on a failing disk. The copy has zeros where a block can't. */
export async function copyReadable(source: string, target: string): Promise<void> {
  const unfinished = `${target}.part`
  try {
    await using from = await open(source)
    await using to = await open(unfinished, 'w', 0o600)
    await copyBlocks(from, to)
  } catch (failure) {
    await rm(unfinished, { force: true })
    throw failure
  }
  await moveLargeFileIntoPlace(unfinished, target)
}

async function copyBlocks(from: FileHandle, to: FileHandle): Promise<void> {
  const { size } = await from.stat()
  await to.truncate(size)
  const buffer = Buffer.alloc(AT_ONCE)
  let wanted = AT_ONCE
  for (let at = 0; at < size; ) {
    const bytesRead = await from.read(buffer, 0, wanted, at).then(
      read => read.bytesRead,
      () => undefined,
    )
    if (bytesRead === 0) return // it has become shorter meanwhile
    if (bytesRead === undefined && wanted > BLOCK) {
      wanted = BLOCK // how much of it is bad isn't known yet
      continue
    }
    if (bytesRead !== undefined) await to.write(buffer, 0, bytesRead, at)
    at += bytesRead ?? BLOCK
    wanted = AT_ONCE
  }
}
