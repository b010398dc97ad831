import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { type BackupRecord, backupListResultSchema } from '#contract/backup.ts'
import { recordDiagnostic, replaceFile, sha256OfFile } from '#main/runtime/index.ts'
import { madeAt } from './backup-folder.ts'
import { readJsonFile, setAside } from './json-file.ts'

export const SCHEMA_VERSION = 'phase16'

const indexFile = (folder: string): string => join(folder, 'index.json')

/** The backups of the folder, newest first; empty before the first. Throws if the list can't be understood. */
export const readBackupIndex = (folder: string): readonly BackupRecord[] =>
  (readJsonFile(indexFile(folder), backupListResultSchema)?.items ?? []).toSorted(newestFirst)

const newestFirst = (one: BackupRecord, other: BackupRecord): number =>
  other.createdAt.localeCompare(one.createdAt)

/** The list of the backups in a folder. Losing it would lose them all, so a damaged one is built anew. */
export class BackupIndex {
  readonly #folder: string
  #rebuilding: Promise<readonly BackupRecord[]> | undefined

  constructor(folder: string) {
    this.#folder = folder
  }

  async read(): Promise<readonly BackupRecord[]> {
    if (this.#rebuilding) return this.#rebuilding
    try {
      return readBackupIndex(this.#folder)
    } catch (failure) {
      setAside(indexFile(this.#folder), failure)
      this.#rebuilding = this.#rebuild().finally(() => {
        this.#rebuilding = undefined
      })
      return this.#rebuilding
    }
  }

  /** Of the automatic backups, only the newest stay on the list. All files stay on the disk. */
  async add(record: BackupRecord, automaticToKeep: number): Promise<void> {
    // a list that was just rebuilt has its file already
    const others = (await this.read()).filter(({ id }) => id !== record.id)
    const all = [record, ...others].sort(newestFirst)
    const kept = new Set(all.filter(({ kind }) => kind === 'automatic').slice(0, automaticToKeep))
    this.#write(all.filter(each => each.kind === 'manual' || kept.has(each)))
  }

  #write(items: readonly BackupRecord[]): void {
    replaceFile(indexFile(this.#folder), JSON.stringify({ items }, null, 2))
  }

  /** Who made a backup is lost. All count as manual, because an automatic one could drop off the list. */
  async #rebuild(): Promise<readonly BackupRecord[]> {
    const items: BackupRecord[] = []
    for (const fileName of await readdir(this.#folder)) {
      const createdAt = madeAt(fileName)
      if (!createdAt) continue
      const file = join(this.#folder, fileName)
      items.push({
        id: fileName.slice(0, -'.db'.length),
        fileName,
        kind: 'manual',
        sizeBytes: (await stat(file)).size,
        checksumSha256: await sha256OfFile(file),
        createdAt,
        createdByUserId: null,
        createdByName: null,
        schemaVersion: SCHEMA_VERSION,
      })
    }
    items.sort(newestFirst)
    this.#write(items)
    recordDiagnostic('warn', 'backup', `The list of backups was rebuilt from ${items.length} file(s)`)
    return items
  }
}
