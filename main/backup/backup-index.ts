import { join } from 'node:path'
import { z } from 'zod'
import type { BackupRecord } from '#contract/backup.ts'
import { attempt, recordDiagnostic, replaceFile } from '#main/runtime/index.ts'
import { noteBackup, recordsOfFiles, storedRecordSchema } from './backup-notes.ts'
import { readJsonFile, setAside } from './json-file.ts'

const storedIndexSchema = z.object({ items: z.array(storedRecordSchema) })

const indexFile = (folder: string): string => join(folder, 'index.json')

const readStored = (folder: string): readonly BackupRecord[] | undefined =>
  readJsonFile(indexFile(folder), storedIndexSchema)?.items.toSorted(newestFirst)

/** The backups of the folder, newest first; empty before the first. Throws if the list can't be understood. */
export const readBackupIndex = (folder: string): readonly BackupRecord[] => readStored(folder) ?? []

export const newestFirst = (one: BackupRecord, other: BackupRecord): number =>
  other.createdAt.localeCompare(one.createdAt)

/** The list of the backups in a folder. Losing it would lose them all, so it is built anew from the files. */
export class BackupIndex {
  readonly folder: string
  #rebuilding: Promise<readonly BackupRecord[]> | undefined

  constructor(folder: string) {
    this.folder = folder
  }

  async read(): Promise<readonly BackupRecord[]> {
    if (this.#rebuilding) return this.#rebuilding
    try {
      const stored = readStored(this.folder)
      if (stored) return stored
    } catch (failure) {
      setAside(indexFile(this.folder), failure)
    }
    this.#rebuilding = this.#rebuild().finally(() => {
      this.#rebuilding = undefined
    })
    return this.#rebuilding
  }

  /** Of the automatic backups, only the newest stay on the list. */
  async add(record: BackupRecord, automaticToKeep: number): Promise<void> {
    noteBackup(this.folder, record)
    // a list that was just rebuilt has its file already
    const others = (await this.read()).filter(({ id }) => id !== record.id)
    const all = [record, ...others].sort(newestFirst)
    const kept = new Set(all.filter(({ kind }) => kind === 'automatic').slice(0, automaticToKeep))
    this.#write(all.filter(each => each.kind === 'manual' || kept.has(each)))
  }

  #write(items: readonly BackupRecord[]): void {
    replaceFile(indexFile(this.folder), JSON.stringify({ items }, null, 2))
  }

  async #rebuild(): Promise<readonly BackupRecord[]> {
    const items = (await recordsOfFiles(this.folder)).sort(newestFirst)
    if (items.length === 0) return items
    // a full disk must not hide the backups
    attempt('backup', () => this.#write(items))
    recordDiagnostic('warn', 'backup', `The list of backups was rebuilt from ${items.length} file(s)`)
    return items
  }
}
