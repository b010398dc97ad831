import { existsSync, globSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { keepSessionsEnded } from '#main/access/index.ts'
import { fileRefusal } from '#main/documents/index.ts'
import { keepEInvoicing } from '#main/einvoicing/index.ts'
import {
  attempt,
  type DatabaseRuntime,
  type Db,
  holdsData,
  ignoreDamage,
  isoNow,
  keepDamaged,
  moveIntoPlace,
  openDatabase,
  openFinished,
  recordError,
} from '#main/runtime/index.ts'
import { goOnAbove, keepNumbersGoing, noteRestored } from '#main/settings/index.ts'
import { type ShopState, shopStateOf } from './backed-up-shop.ts'
import { createBackupId } from './backup-folder.ts'
import { type CheckedFile, copyWhole } from './copy-whole.ts'
import { writeNumberNote } from './missing-sales/number-note.ts'

const ENDING = '.restoring'

/** What is left of a restore that was interrupted before its last step. */
export function removeUnfinished(databaseFile: string): void {
  const folder = dirname(databaseFile)
  for (const name of globSync(`*${ENDING}*`, { cwd: folder })) rmSync(join(folder, name), { force: true })
}

/** Copies a backup beside the database that it is to replace: only there can it take its place in one step. */
export async function prepareShop(backup: CheckedFile, databaseFile: string): Promise<RestoredShop> {
  const file = `${databaseFile}.${createBackupId(isoNow())}${ENDING}`
  const isWhole = await copyWhole(backup, file).catch(failure => {
    throw fileRefusal(databaseFile, failure)
  })
  if (!isWhole) throw refusal(backupMessages.backupChanged)
  return new RestoredShop(file)
}

/** An empty shop, for one whose database is gone. */
export function prepareNewShop(databaseFile: string, createDatabase: (file: string) => void): RestoredShop {
  const file = `${databaseFile}.${createBackupId(isoNow())}${ENDING}`
  createDatabase(file)
  return new RestoredShop(file)
}

/** The database that is about to become the shop, such as the copy of a backup. */
export class RestoredShop {
  readonly #file: string
  readonly #db: Db

  constructor(file: string) {
    this.#file = file
    this.#db = openDatabase(file)
  }

  /** For a shop that lost its own counters. */
  goOnAbove(lastInvoice: number): void {
    this.#db.transaction(tx => goOnAbove(tx, lastInvoice))
  }

  /** Closes the open database for good, and takes its place. */
  replace(current: DatabaseRuntime): void {
    // damaged counters could not be read before either: then the shop goes on above the last printed number
    for (const keep of [keepNumbersGoing, keepSessionsEnded, keepEInvoicing])
      ignoreDamage('backup', () => this.#db.transaction(tx => keep(current.client, tx)))
    const numbers = this.#close()
    current.disconnect()
    requireEmptyLog(current.filePath)
    removeCompanions(current.filePath)
    this.#takeThePlaceOf(current.filePath, numbers)
  }

  /** Takes the place of a database that can't be opened any more, and which is kept under another name. */
  async replaceDamaged(databaseFile: string, keptAs: string): Promise<void> {
    const kept = holdsData(databaseFile) ? [keepSessionsEnded, keepEInvoicing] : []
    for (const keep of kept)
      attempt('backup', () => {
        using damaged = openFinished(databaseFile) // much of it can often still be read
        this.#db.transaction(tx => keep(damaged, tx))
      })
    const numbers = this.#close()
    await keepDamaged(databaseFile, keptAs)
    this.#takeThePlaceOf(databaseFile, numbers)
  }

  #close(): ShopState | undefined {
    ignoreDamage('backup', () => this.#db.transaction(noteRestored))
    const numbers = attempt('backup', () => shopStateOf(this.#db))
    this.#db.close()
    requireEmptyLog(this.#file)
    return numbers
  }

  #takeThePlaceOf(databaseFile: string, numbers: ShopState | undefined): void {
    try {
      moveIntoPlace(this.#file, databaseFile)
    } catch (failure) {
      // once the file has moved, only the flush of its new name has failed
      if (existsSync(this.#file)) throw failure
      recordError('backup', failure)
    }
    // the next start would otherwise miss the numbers that the restore has just settled
    if (numbers) attempt('backup', () => writeNumberNote(databaseFile, numbers))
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
