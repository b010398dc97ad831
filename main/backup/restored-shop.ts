import { existsSync, rmSync } from 'node:fs'
import { sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { keepSessionsEnded } from '#main/access/index.ts'
import { keepEInvoicing } from '#main/einvoicing/index.ts'
import {
  attempt,
  type DatabaseRuntime,
  type Db,
  moveIntoPlace,
  openDatabase,
  recordError,
} from '#main/runtime/index.ts'
import { keepNumbersGoing } from '#main/settings/index.ts'

/** The copy of a backup that is about to become the shop. */
export class RestoredShop {
  readonly #file: string
  readonly #db: Db

  /** Refuses a database of another program, which the next start would fail on. */
  constructor(file: string) {
    this.#file = file
    this.#db = openDatabase(file)
    try {
      this.#db.get(sql`SELECT "migration_name" FROM "_schema_migrations" LIMIT 1`)
    } catch {
      this.discard()
      throw refusal(backupMessages.backupOfAnother)
    }
  }

  /** Closes the open database for good, and takes its place. */
  replace(current: DatabaseRuntime): void {
    this.#db.transaction(tx => {
      keepNumbersGoing(current.client, tx)
      keepSessionsEnded(current.client, tx)
      keepEInvoicing(current.client, tx)
    })
    this.#db.close()
    requireEmptyLog(this.#file)
    current.disconnect()
    requireEmptyLog(current.filePath)
    removeCompanions(current.filePath)
    try {
      moveIntoPlace(this.#file, current.filePath)
    } catch (failure) {
      // once the file has moved, only the flush of its new name has failed
      if (existsSync(this.#file)) throw failure
      recordError('backup', failure)
    }
  }

  discard(): void {
    this.#db.close()
    attempt('backup', () => {
      rmSync(this.#file, { force: true })
      removeCompanions(this.#file)
    })
  }
}

/** When SQLite can't empty its log into a database that it closes, it says nothing and leaves the log there. */
function requireEmptyLog(file: string): void {
  if (existsSync(`${file}-wal`)) throw new Error('another program has the database open, or the disk fails')
}

/** SQLite's files beside a database. They belong to one state of it; beside another they would destroy it. */
function removeCompanions(file: string): void {
  for (const ending of ['-wal', '-shm']) rmSync(`${file}${ending}`, { force: true })
}
