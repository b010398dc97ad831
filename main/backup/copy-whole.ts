import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, open, rm, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { moveLargeFileIntoPlace, sha256OfFile } from '#main/runtime/index.ts'
import { requireRoom } from './disk-room.ts'

const PIECE_BYTES = 4 * 1024 ** 2

export interface CheckedFile {
  readonly file: string
  /** Null if nobody knows it: then a copy is compared with the file itself. */
  readonly checksumSha256: string | null
}

/**
 * Copies a file and reads the copy back. False if it isn't what the checksum says, or what was read where there is
 * none; then nothing is left of it. The target only ever holds a whole copy.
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
    const checksumRead = await copyFlushed(file, unfinished, signal)
    const isWhole = (await sha256OfFile(unfinished, signal)) === (checksumSha256 ?? checksumRead)
    if (isWhole) await moveLargeFileIntoPlace(unfinished, target)
    return isWhole
  } finally {
    await rm(unfinished, { force: true })
  }
}

/**
 * Flushes each piece: a sale's own flush would wait for one large one at the end. Gives the SHA-256 of what it read.
 */
async function copyFlushed(file: string, target: string, signal?: AbortSignal): Promise<string> {
  const hash = createHash('sha256')
  const copy = await open(target, 'w', 0o600)
  try {
    for await (const piece of createReadStream(file, { highWaterMark: PIECE_BYTES, signal })) {
      hash.update(piece)
      await copy.appendFile(piece)
      await copy.datasync()
    }
    return hash.digest('hex')
  } finally {
    await copy.close()
  }
}
