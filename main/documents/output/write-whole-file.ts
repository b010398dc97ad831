import { randomUUID } from 'node:crypto'
import { open, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import type { Message } from '#contract/messages/message.ts'
import { recordError, renameWhenFree } from '#main/runtime/index.ts'

export type FileContent = Uint8Array | AsyncIterable<Uint8Array | string>

/**
 * Writes a file that appears whole or not at all; one that was there stays until then. A file that can't be written
 * is a refusal that says why. A failure of the content is passed on as it is.
 */
export async function writeWholeFile(path: string, content: FileContent, mode = 0o666): Promise<void> {
  // in the same folder, because a rename can't cross to another disk
  const partial = join(dirname(path), `.${randomUUID()}.tmp`)
  const refuse = (failure: unknown): never => {
    throw fileRefusal(path, failure)
  }
  const file = await open(partial, 'wx', mode).catch(refuse)
  try {
    try {
      for await (const piece of content instanceof Uint8Array ? [content] : content)
        await file.appendFile(piece).catch(refuse)
      await file.sync().catch(refuse)
    } finally {
      await file.close().catch(refuse)
    }
    await renameWhenFree(partial, path).catch(refuse)
  } catch (failure) {
    await rm(partial, { force: true }).catch(leftOver => recordError('documents.file', leftOver))
    throw failure
  }
}

const { fileDiskFull, fileNotWritable, fileFolderMissing, fileNotWritten } = fileMessages
const REASONS: Readonly<Record<string, Message>> = {
  ENOSPC: fileDiskFull,
  EDQUOT: fileDiskFull,
  EACCES: fileNotWritable,
  EPERM: fileNotWritable,
  EBUSY: fileNotWritable,
  EROFS: fileNotWritable,
  ENOENT: fileFolderMissing,
  ENOTDIR: fileFolderMissing,
}

/** Logs a failure of the file system, and words it for the user. */
export function fileRefusal(path: string, failure: unknown): Error {
  const { errorCode = 'unknown' } = recordError('documents.file', failure)
  const reason = REASONS[errorCode]
  return reason
    ? refusal(reason, { detail: path })
    : refusal(fileNotWritten, { detail: `${path} (${errorCode})` })
}
