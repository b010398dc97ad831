import { mkdir, open, rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { backup, DatabaseSync } from 'node:sqlite'
import { setTimeout } from 'node:timers/promises'
import { moveLargeFileIntoPlace } from '../files/move-into-place.ts'

/** After so many pages, 8 MB, a copy can be stopped. */
const PAGES_AT_ONCE = 2000
const FLUSH_PAUSE_MS = 10
const DISK_FULL = 13

/** Copies a database while the shop works in it. SQLite does it on a thread of its own, so the till never waits. */
export class DatabaseCopies {
  readonly #filePath: string
  readonly #running = new Set<Promise<void>>()
  readonly #stopped = new AbortController()

  constructor(filePath: string) {
    this.#filePath = filePath
  }

  /** Writes the database as it is now. Under its name there is never a half-written copy. */
  write(target: string, signal?: AbortSignal): Promise<void> {
    const signals = [this.#stopped.signal, ...(signal ? [signal] : [])]
    const copy = this.#write(target, AbortSignal.any(signals))
    this.#running.add(copy)
    return copy.finally(() => this.#running.delete(copy))
  }

  /** Fails the copies in progress, later ones too, and resolves when they have let go of the file. */
  async stop(): Promise<void> {
    this.#stopped.abort(new Error('The database was closed'))
    await Promise.allSettled(this.#running)
  }

  async #write(target: string, signal: AbortSignal): Promise<void> {
    signal.throwIfAborted()
    const unfinished = `${target}.part`
    await mkdir(dirname(target), { recursive: true })
    await rm(unfinished, { force: true })
    try {
      using source = new DatabaseSync(this.#filePath, { readOnly: true })
      // a transaction's view is fixed by its first read, so no sale makes the copy begin again
      source.exec('BEGIN; SELECT 1 FROM sqlite_schema LIMIT 1')
      await flushedMeanwhile(unfinished, () =>
        backup(source, unfinished, { rate: PAGES_AT_ONCE, progress: () => signal.throwIfAborted() }),
      )
      await moveLargeFileIntoPlace(unfinished, target)
    } catch (failure) {
      for (const ending of ['', '-journal']) await rm(`${unfinished}${ending}`, { force: true })
      throw withFileCode(failure)
    }
  }
}

/** Flushes the file again and again while it grows: a sale's own flush would wait for one large one at the end. */
async function flushedMeanwhile(path: string, write: () => Promise<unknown>): Promise<void> {
  const file = await open(path, 'w', 0o600)
  let isWriting = true
  const written = write().finally(() => {
    isWriting = false
  })
  try {
    while (isWriting) await Promise.race([written, file.datasync().then(() => setTimeout(FLUSH_PAUSE_MS))])
  } finally {
    // after a failed flush it still writes, and its caller would close the source under it
    await Promise.allSettled([written])
    await file.close()
  }
}

/** SQLite says in its own way that the disk is full; whoever words a failure knows only the system's. */
function withFileCode(failure: unknown): unknown {
  if (!(failure instanceof Error && 'errcode' in failure && failure.errcode === DISK_FULL)) return failure
  return Object.assign(new Error(failure.message, { cause: failure }), { code: 'ENOSPC' })
}
