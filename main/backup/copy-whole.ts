import { createReadStream, createWriteStream } from 'node:fs'
import { mkdir, rm, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { moveLargeFileIntoPlace, sha256OfFile } from '#main/runtime/index.ts'
import { requireRoom } from './require-room.ts'

export interface CheckedFile {
  readonly file: string
  readonly checksumSha256: string
}

/**
 * Copies a file and reads the copy back. False if it isn't what the checksum says; then nothing is left of it. The
 * target only ever holds a whole copy.
 */
export async function copyWhole(
  { file, checksumSha256 }: CheckedFile,
  target: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const unfinished = `${target}.part`
  await mkdir(dirname(target), { recursive: true })
  await requireRoom(dirname(target), (await stat(file)).size)
  try {
    await pipeline(createReadStream(file), createWriteStream(unfinished), { signal })
    const isWhole = (await sha256OfFile(unfinished, signal)) === checksumSha256
    if (isWhole) await moveLargeFileIntoPlace(unfinished, target)
    return isWhole
  } finally {
    await rm(unfinished, { force: true })
  }
}
