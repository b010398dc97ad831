/*
 * Makes, lists and checks copies of the open database. Manual and automatic backups wait in one
 * queue; when its turn comes, a backup frees room, copies the database, takes the checksum, goes
 * on the list and is then copied to the mirror. Lookups go through the finder, which works on the
 * same list. The settings are read anew for each backup, so a changed number of backups to keep
 * holds from the next one.
 */
import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import { mkdir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  BackupListResult,
  BackupRecord,
  BackupSettingsResult,
  BackupSettingsSummary,
  BackupValidationResult,
  UpdateBackupSettingsInput,
} from '#contract/backup.ts'
import { notFound } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import { fileRefusal } from '#main/documents/index.ts'
import {
  attempt,
  type DatabaseRuntime,
  isoNow,
  nowMs,
  recordDiagnostic,
  recordError,
  sha256OfFile,
} from '#main/runtime/index.ts'
import { createBackupId, fileIn, fileNameOf, resolveBackupsDirectory } from './backup-folder.ts'
import { BackupIndex } from './backup-index.ts'
import { noteAll, SCHEMA_VERSION } from './backup-notes.ts'
import { BackupSettings } from './backup-settings.ts'
import type { CheckedFile } from './copy-whole.ts'
import { missingRoom, type ReadDisk, requireRoom } from './disk-room.ts'
import { BackupFinder } from './find-backups.ts'
import { mirrorBackup } from './mirror.ts'
import { removeUnlisted } from './remove-unlisted.ts'
import { validateWhole } from './validate-backup.ts'

const HOUR_MS = 3_600_000

export interface BackupOptions {
  /** Absent: there is no second copy. */
  readonly findMirror?: (() => Promise<string>) | undefined
  /** Absent: the system is asked. */
  readonly readDisk?: ReadDisk | undefined
}

/** Copies of the open database, in the folder "backups" beside it. */
export class BackupService {
  readonly folder: string
  readonly #database: DatabaseRuntime
  readonly #findMirror: (() => Promise<string>) | undefined
  readonly #index: BackupIndex
  readonly #finder: BackupFinder
  readonly #settings: BackupSettings
  readonly #readDisk: ReadDisk | undefined
  /**
   * The end of the queue. It never rejects, because #inTurn stores each turn with its failure
   * swallowed.
   */
  #lastTurn: Promise<unknown> = Promise.resolve()

  constructor(database: DatabaseRuntime, { findMirror, readDisk }: BackupOptions = {}) {
    this.folder = resolveBackupsDirectory(database.filePath)
    this.#database = database
    this.#findMirror = findMirror
    this.#readDisk = readDisk
    // The finder gets this very index: a rebuild in progress is remembered per instance, so with a
    // second one two readers could rebuild a damaged list at once.
    this.#index = new BackupIndex(this.folder)
    this.#finder = new BackupFinder(this.#index, findMirror)
    this.#settings = new BackupSettings(this.folder)
    // a shop whose backups lie on a disk that is gone still opens
    attempt('backup', () => {
      // The folder has to be there before readdirSync, which throws without it. The constructor
      // runs to its end before this service can start a copy, so no file of its own is removed
      // while being written.
      mkdirSync(this.folder, { recursive: true })
      // left over from a process that was killed while it wrote
      for (const name of readdirSync(this.folder))
        if (/\.(part(-journal)?|tmp)$/.test(name)) rmSync(join(this.folder, name), { force: true })
    })
  }

  async list(): Promise<BackupListResult> {
    return { items: (await this.#finder.find()).map(({ record }) => record) }
  }

  /** The record of a backup. An id is only ever looked up, never made into a path. */
  async get(backupId: string): Promise<BackupRecord> {
    const found = (await this.#finder.find()).find(({ record }) => record.id === backupId)
    if (!found) throw notFound(backupMessages.backupUnknown)
    return found.record
  }

  fileOf(record: Pick<BackupRecord, 'fileName' | 'folder'>): string {
    return fileIn(this.folder, record)
  }

  async createManual(actor: AuthenticatedUser): Promise<BackupRecord> {
    const record = await this.#create('manual', actor).catch(failure => {
      throw fileRefusal(this.folder, failure)
    })
    const { id, fileName, sizeBytes, checksumSha256 } = record
    // Recorded after the copy is finished, so a backup doesn't hold the entry about itself.
    this.#database.client.transaction(tx =>
      recordChange(tx, {
        actor,
        action: 'backup.create.manual',
        entity: 'DatabaseBackup',
        entityId: id,
        newValue: { fileName, sizeBytes, checksumSha256 },
      }),
    )
    return record
  }

  /** Old automatic backups go when the disk gets full, whoever fills it. */
  makeRoom(): Promise<void> {
    // For callers from outside, who must wait until no backup is being written. #write calls
    // #makeRoom directly: waiting for a turn from within its own turn would never end.
    return this.#inTurn(() => this.#makeRoom())
  }

  async createAutomaticWhenDue(signal?: AbortSignal): Promise<void> {
    const { autoBackupEnabled, autoBackupIntervalHours, lastAutomaticBackupAt } = this.#settings.read()
    // Without an earlier backup the age is Infinity, so one is due at once. With an interval of 24
    // hours, 23 hours are 82,800,000 ms, less than 86,400,000, and nothing is due yet.
    const ageMs = lastAutomaticBackupAt ? nowMs() - Date.parse(lastAutomaticBackupAt) : Infinity
    // a time in the future was written while the machine's clock was wrong
    const isDue = ageMs < 0 || ageMs >= autoBackupIntervalHours * HOUR_MS
    if (!autoBackupEnabled || !isDue) return
    const { createdAt } = await this.#create('automatic', null, signal)
    // Stored only after success, so a failed backup stays due at the next call. The time is the
    // one at which the backup began, not when it ended.
    this.#settings.update({ lastAutomaticBackupAt: createdAt })
  }

  async validate(backupId: string): Promise<BackupValidationResult> {
    const record = await this.get(backupId)
    return validateWhole(this.fileOf(record), record)
  }

  async getSettings(): Promise<BackupSettingsResult> {
    return { ...this.#settings.read(), folder: await this.#finder.folderOfNewest() }
  }

  updateSettings(input: UpdateBackupSettingsInput, actor: AuthenticatedUser): BackupSettingsSummary {
    // The input is laid over what is stored, so keys that it leaves out, such as the time of the
    // last automatic backup, keep their values.
    const settings = this.#settings.update(input)
    this.#database.client.transaction(tx =>
      recordChange(tx, {
        actor,
        action: 'backup.settings.update',
        entity: 'BackupSettings',
        entityId: 'default',
        newValue: settings,
      }),
    )
    return settings
  }

  #create(
    kind: BackupRecord['kind'],
    actor: AuthenticatedUser | null,
    signal?: AbortSignal,
  ): Promise<BackupRecord> {
    return this.#inTurn(() => this.#write(kind, actor, signal))
  }

  /** One backup at a time: each needs the whole speed of the disk, and changes the same list. */
  #inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    // The caller gets the turn itself and sees its failure. The queue goes on from the swallowed
    // one; otherwise a single failed backup would fail all later ones with the same error.
    const turn = this.#lastTurn.then(work)
    this.#lastTurn = turn.catch(() => undefined)
    return turn
  }

  /** It never fails a backup, which may find room all the same. */
  async #makeRoom(): Promise<void> {
    try {
      // The size of the open database stands for the room that the next copy needs.
      const { size } = await stat(this.#database.filePath)
      const listed = await this.#index.read()
      await removeUnlisted(this.folder, listed, await missingRoom(this.folder, size, this.#readDisk))
      await noteAll(this.folder, listed)
    } catch (failure) {
      recordError('backup', failure)
    }
  }

  async #write(
    kind: BackupRecord['kind'],
    actor: AuthenticatedUser | null,
    signal?: AbortSignal,
  ): Promise<BackupRecord> {
    // One reading of the clock gives the id, the file name and the time in the record, so the
    // three can't drift apart.
    const createdAt = isoNow()
    const id = createBackupId(createdAt)
    const fileName = fileNameOf(id)
    const file = join(this.folder, fileName)
    await mkdir(this.folder, { recursive: true })
    const { autoBackupRetainCount } = this.#settings.read()
    await this.#makeRoom()
    // Pruning takes records off the list but leaves their files. Only when some were taken off can
    // a second pass find more files that are unlisted.
    if (await this.#index.prune(autoBackupRetainCount)) await this.#makeRoom()
    // #makeRoom swallows its failures and returns nothing, so the room is checked once more before
    // the copy starts.
    await requireRoom(this.folder, (await stat(this.#database.filePath)).size, this.#readDisk)
    await this.#database.client.copyTo(file, signal)
    let record: BackupRecord
    let checksumSha256: string
    try {
      checksumSha256 = await sha256OfFile(file, signal)
      record = {
        id,
        fileName,
        kind,
        sizeBytes: (await stat(file)).size,
        checksumSha256,
        createdAt,
        createdByUserId: actor && storedUserId(actor),
        createdByName: actor?.displayName ?? null,
        schemaVersion: SCHEMA_VERSION,
      }
      // Comes last, so a listed record describes a finished file with a known size and checksum.
      // With two to keep, a third automatic backup pushes the oldest off the list.
      await this.#index.add(record, autoBackupRetainCount)
    } catch (failure) {
      // a file that is on no list would only fill the disk
      await rm(file, { force: true })
      throw failure
    }
    // Still within the turn, so the next backup waits for the second copy too.
    await this.#mirror({ file, checksumSha256 }, signal)
    return record
  }

  /** The backup is there already, so a mirror that can't be written doesn't fail it. */
  async #mirror(backup: CheckedFile, signal?: AbortSignal): Promise<void> {
    if (!this.#findMirror) return
    // The mirror is looked up for each backup, and a failed lookup is treated like a failed copy.
    try {
      await mirrorBackup(backup, await this.#findMirror(), signal)
    } catch (failure) {
      const reason = failure instanceof Error ? failure.message : String(failure)
      recordDiagnostic('warn', 'backup', `Off-app backup copy failed: ${reason}`)
    }
  }
}
