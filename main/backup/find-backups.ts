/*
 * Merges the list of backups with the files in the mirror, where a copy counts only if the backup
 * folder lacks a file of that name. The list is read first, then the folder, then the mirror, for
 * which the wait is limited. What the mirror last gave is kept in the finder, so a slow drive
 * costs time but not the earlier answer. A mirror that fails leads to a diagnostic and counts as
 * empty.
 */
import type { BackupRecord } from '#contract/backup.ts'
import { recordDiagnostic, waitAtMost } from '#main/runtime/index.ts'
import { fileIn, namesIn, resolveBackupsDirectory } from './backup-folder.ts'
import { BackupIndex, newestFirst } from './backup-index.ts'
import { recordsOfFiles } from './backup-notes.ts'

/** A network drive that doesn't answer must not keep the other backups from showing. */
const MIRROR_PATIENCE_MS = 2000

export interface FoundBackup {
  readonly record: BackupRecord
  readonly file: string
}

/** The backups of a database, newest first, also those that only the mirror holds. Needs no open shop. */
export const findBackups = (
  databaseFile: string,
  findMirror?: () => Promise<string>,
): Promise<readonly FoundBackup[]> =>
  new BackupFinder(new BackupIndex(resolveBackupsDirectory(databaseFile)), findMirror).find()

/**
 * Keep one finder for repeated use: the last answer of the mirror and the reading under way belong
 * to the instance. A fresh one knows of no copies until its first reading ends.
 */
export class BackupFinder {
  readonly #index: BackupIndex
  readonly #findMirror: (() => Promise<string>) | undefined
  #mirrored: readonly BackupRecord[] = []
  #reading: Promise<void> | undefined

  constructor(index: BackupIndex, findMirror?: () => Promise<string>) {
    this.#index = index
    this.#findMirror = findMirror
  }

  async find(): Promise<readonly FoundBackup[]> {
    const { folder } = this.#index
    const listed = await this.#index.read()
    const held = new Set(await namesIn(folder))
    const onlyMirrored = new Map(
      (await this.#readMirror()).filter(({ fileName }) => !held.has(fileName)).map(copy => [copy.id, copy]),
    )
    // `folder` is set on each listed record, also to undefined, so one left from earlier can't
    // point to the mirror once the file is back.
    const records = listed.map(record => ({ ...record, folder: onlyMirrored.get(record.id)?.folder }))
    // A backup in both must show once. The listed record stays, because it can hold a checksum
    // that the file alone doesn't give.
    for (const { id } of listed) onlyMirrored.delete(id)
    return [...records, ...onlyMirrored.values()]
      .sort(newestFirst)
      .map(record => ({ record, file: fileIn(folder, record) }))
  }

  /**
   * Unlike `find`, this prefers the mirror even when the backup folder holds the file too. With an
   * empty list no id matches, and it gives the backup folder.
   */
  async folderOfNewest(): Promise<string> {
    const [newest] = await this.#index.read()
    const copy = (await this.#readMirror()).find(({ id }) => id === newest?.id)
    return copy?.folder ?? this.#index.folder
  }

  /** What the mirror held when it last answered. One reading at a time: each that hangs blocks a thread. */
  async #readMirror(): Promise<readonly BackupRecord[]> {
    if (!this.#findMirror) return []
    this.#reading ??= this.#readCopies(this.#findMirror).finally(() => {
      this.#reading = undefined
    })
    // A reading that takes longer isn't stopped: it fills `#mirrored` later, for the next call.
    await waitAtMost(MIRROR_PATIENCE_MS, this.#reading)
    return this.#mirrored
  }

  async #readCopies(findMirror: () => Promise<string>): Promise<void> {
    try {
      const folder = await findMirror()
      const copies = await recordsOfFiles(folder, this.#index.folder)
      this.#mirrored = copies.map(copy => ({ ...copy, folder }))
    } catch (failure) {
      // Copies from the last good reading can't be reached now, so they are no longer offered.
      this.#mirrored = []
      const reason = failure instanceof Error ? failure.message : String(failure)
      recordDiagnostic('warn', 'backup', `The copies in the mirror could not be read: ${reason}`)
    }
  }
}
