import { join } from 'node:path'
import { z } from 'zod'
import type { BackupRecord } from '#contract/backup.ts'
import { attempt, recordDiagnostic, replaceFile } from '#main/runtime/index.ts'
import { noteBackup, recordsOfFiles, storedRecordSchema } from './backup-notes.ts'
import { readJsonFile, setAside } from './json-file.ts'

const storedIndexSchema = z.object({ items: z.array(storedRecordSchema) })

const indexFile = (folder: string): string => join(folder, 'index.json')

const readStored = (folder: string): readonly BackupRecord[] | undefined =>
  readJsonFile(indexFile(folder), storedIndexSchema)?.items

/** The backups of the folder, the last written first; empty before the first. Throws if the list can't be understood. */
export const readBackupIndex = (folder: string): readonly BackupRecord[] => readStored(folder) ?? []

export const newestFirst = (one: BackupRecord, other: BackupRecord): number =>
  other.createdAt.localeCompare(one.createdAt)

function withNewest(all: readonly BackupRecord[], automaticToKeep: number): readonly BackupRecord[] {
  const kept = new Set(all.filter(({ kind }) => kind === 'automatic').slice(0, automaticToKeep))
  return all.filter(each => each.kind === 'manual' || kept.has(each))
}

/**
 * The list of the backups in a folder, in the order of writing: a clock that stands in the past must not make the latest
 * one the oldest. Losing the list would lose them all, so it is built anew from the files.
 */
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
    this.#write(withNewest([record, ...others], automaticToKeep))
  }

  /** Whether automatic backups have left the list, because fewer are to stay on it than before. */
  async prune(automaticToKeep: number): Promise<boolean> {
    const all = await this.read()
    const kept = withNewest(all, automaticToKeep)
    if (kept.length === all.length) return false
    this.#write(kept)
    return true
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
