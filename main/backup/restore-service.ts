import { linkSync, readdirSync, rmSync, statSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BackupRecord, RestoreBackupInput, RestoreBackupResult } from '#contract/backup.ts'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { recordChange } from '#main/access/index.ts'
import {
  attempt,
  type BackgroundJobs,
  type DatabaseRuntime,
  ignoreDamage,
  isDamage,
  isoNow,
  type Restart,
  recordDiagnostic,
  recordError,
  waitAtMost,
} from '#main/runtime/index.ts'
import { knowsNumbersSince, readBackedUpShop, shopStateOf } from './backed-up-shop.ts'
import { createBackupId, fileNameOf } from './backup-folder.ts'
import type { BackupService } from './backup-service.ts'
import { lastInvoiceAfter } from './last-invoice.ts'
import { readNumberNote } from './missing-sales/number-note.ts'
import { prepareShop, removeUnfinished } from './restored-shop.ts'
import { findingOf, validateBackup } from './validate-backup.ts'

const CONFIRMATION = 'RESTORE'
/** Only a job whose disk or network hangs takes longer, and it finds the database closed. */
const PATIENCE_MS = 10_000

export interface RestoredApplication {
  readonly database: DatabaseRuntime
  readonly jobs: BackgroundJobs
  readonly restart: Restart
}

/**
 * Puts a backup in the place of the open database. Until the last step, a single rename, the old shop is there as it
 * was; from then on the restored one. So a power cut at any moment leaves one of the two.
 */
export class RestoreService {
  readonly #application: RestoredApplication
  readonly #backups: BackupService

  constructor(application: RestoredApplication, backups: BackupService) {
    this.#application = application
    this.#backups = backups
    attempt('backup', () => removeLeftovers(application.database.filePath, backups.folder))
  }

  async restore(
    { backupId, confirmationPhrase, lastInvoiceNumber }: RestoreBackupInput,
    actor: AuthenticatedUser,
  ): Promise<RestoreBackupResult> {
    if (confirmationPhrase.trim().toUpperCase() !== CONFIRMATION)
      throw refusal(backupMessages.restoreNotConfirmed)
    const record = await this.#backups.get(backupId)
    const validation = await validateBackup(this.#backups.fileOf(record), record)
    if (!validation.valid) throw refusal(findingOf(validation))

    const lastInvoice = this.#lastInvoice(record, lastInvoiceNumber)

    const backup = { file: this.#backups.fileOf(record), checksumSha256: record.checksumSha256 }
    const restored = await prepareShop(backup, this.#application.database.filePath)
    const safetyId = createBackupId(isoNow())
    const safetyFile = this.#backups.fileOf({ fileName: fileNameOf(safetyId) })
    try {
      if (lastInvoice !== undefined) restored.goOnAbove(lastInvoice)
      await this.#keepCurrent(safetyFile)
      this.#note(record, safetyFile, actor)
    } catch (failure) {
      restored.discard()
      attempt('backup', () => rmSync(safetyFile, { force: true }))
      // only the backup itself is read here
      throw isDamage(failure) ? refusal(backupMessages.backupDamaged) : failure
    }

    const { database, jobs, restart } = this.#application
    try {
      await waitAtMost(PATIENCE_MS, jobs.stop())
      await database.stopReads()
      // from here on nothing waits, so no sale can slip in between the old shop and the restored one
      restored.replace(database)
    } catch (failure) {
      database.disconnect()
      restored.discard()
      attempt('backup', () => rmSync(safetyFile, { force: true }))
      const reason = failure instanceof Error ? failure.message : String(failure)
      recordDiagnostic('error', 'backup', `Restore copy failed (${reason}); previous database put back`)
      throw new AuthDomainError('DATABASE_UNAVAILABLE', backupMessages.restoreFailed)
    }
    restart.afterAnswer()
    return { ok: true, backupId, requiresRestart: true }
  }

  /** Undefined as long as the open shop itself knows every number that was given since the backup. */
  #lastInvoice(record: BackupRecord, typed: string | null | undefined): number | undefined {
    const backup = readBackedUpShop(this.#backups.fileOf(record))
    const open = attempt('backup', () => shopStateOf(this.#application.database.client))
    if (open && knowsNumbersSince(backup, open)) return undefined
    const noted = readNumberNote(this.#application.database.filePath)
    const isNewer = noted?.origin === backup.origin && noted.lastInvoice.number > backup.lastInvoice.number
    const { lastInvoice } = isNewer ? noted : backup
    if (typed === undefined)
      throw refusal(backupMessages.lastInvoiceNeeded, {
        detail: lastInvoice.text,
        field: 'lastInvoiceNumber',
      })
    return lastInvoiceAfter({ ...lastInvoice, at: record.createdAt }, typed)
  }

  /** The file of the current shop gets a second name, which it keeps when another file takes the first. */
  async #keepCurrent(safetyFile: string): Promise<void> {
    const { client, filePath } = this.#application.database
    try {
      // not read back: on Linux, closing any handle of the open database drops SQLite's locks on it
      linkSync(filePath, safetyFile)
    } catch {
      // some disks have no second names
      await client.copyTo(safetyFile).catch(failure => {
        recordError('backup', failure)
        throw new AuthDomainError('DATABASE_UNAVAILABLE', backupMessages.restoreNotStarted)
      })
    }
  }

  /** Written before the restore, so these records stand in the log and in the safety copy. */
  #note({ id, fileName }: BackupRecord, safetyFile: string, actor: AuthenticatedUser): void {
    recordDiagnostic('info', 'backup', `Restoring database from ${fileName} by ${actor.displayName}`)
    ignoreDamage('backup', () =>
      this.#application.database.client.transaction(tx =>
        recordChange(tx, {
          actor,
          action: 'backup.restore',
          entity: 'DatabaseBackup',
          entityId: id,
          newValue: { fileName, safetyBackupFile: basename(safetyFile) },
        }),
      ),
    )
  }
}

/**
 * What a restore has left that was interrupted before its last step. Windows keeps the second name of the open
 * database, which does no harm there.
 */
function removeLeftovers(databaseFile: string, backupsFolder: string): void {
  removeUnfinished(databaseFile)
  const live = statSync(databaseFile, { bigint: true })
  if (live.nlink === 1n) return
  for (const name of readdirSync(backupsFolder)) {
    const file = join(backupsFolder, name)
    // the safety copy would change with every sale: it is still the open database
    if (statSync(file, { bigint: true, throwIfNoEntry: false })?.ino === live.ino) rmSync(file)
  }
}
