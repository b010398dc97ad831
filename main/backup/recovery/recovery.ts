import { basename, dirname } from 'node:path'
import { AuthDomainError, notFound } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import type { DamagedShopState, GoBackInput, RecoveryOffer } from '#contract/recovery.ts'
import {
  attempt,
  countKeptDamaged,
  damagedNameOf,
  isSoundShop,
  type Restart,
  recordDiagnostic,
  recordError,
} from '#main/runtime/index.ts'
import { readBackedUpShop } from '../backed-up-shop.ts'
import { resolveBackupsDirectory } from '../backup-folder.ts'
import type { FoundBackup } from '../find-backups.ts'
import { type KnownInvoice, lastInvoiceAfter } from '../last-invoice.ts'
import { prepareShop, removeUnfinished } from '../restored-shop.ts'
import { findSoundBackup } from './find-sound-backup.ts'

export interface DamagedShop {
  readonly databaseFile: string
  readonly restart: Restart
  /** Where the device's other business may have gone on counting the same invoices. */
  readonly otherDatabases?: readonly string[]
  readonly findMirror?: () => Promise<string>
  /** Lets the next start open the other business. Present only if that was open last, and so holds the invoice numbers. */
  readonly returnToOther?: (() => void) | undefined
  /** The shop was open, and can open again as it is. */
  readonly mayReopen?: boolean
}

/** The way back to a backup for a shop whose database is damaged, and which therefore doesn't open. */
export class Recovery {
  readonly #shop: DamagedShop
  readonly #keptAs: string
  #search: Promise<FoundBackup | undefined> | undefined

  constructor(shop: DamagedShop) {
    this.#shop = shop
    this.#keptAs = damagedNameOf(shop.databaseFile)
    attempt('recovery', () => removeUnfinished(shop.databaseFile))
  }

  /** Reads all of the shop's own file: a loose cable or a virus scanner may have kept it from being read. */
  async examine(): Promise<DamagedShopState> {
    const { databaseFile, mayReopen = false } = this.#shop
    return { isSound: await isSoundShop(databaseFile), mayReopen }
  }

  /** Changes nothing. */
  reopen(): void {
    this.#shop.restart.afterAnswer()
  }

  /** Takes as long as the backups take to be read. */
  async offer(): Promise<RecoveryOffer> {
    const { databaseFile, returnToOther } = this.#shop
    const found = await this.#find()
    return {
      keptAs: this.#keptAs,
      backupsFolder: resolveBackupsDirectory(databaseFile),
      backupAt: found?.record.createdAt ?? null,
      lastInvoice: found && !returnToOther ? this.#lastInvoice(found).text : null,
      mayReturn: returnToOther !== undefined,
    }
  }

  async goBack({ lastInvoiceNumber }: GoBackInput): Promise<void> {
    const { databaseFile, restart, returnToOther } = this.#shop
    const found = await this.#find()
    if (!found) throw notFound(backupMessages.backupUnknown)
    const { file, record } = found
    const known = this.#lastInvoice(found)
    const lastInvoice = returnToOther ? known.number : lastInvoiceAfter(known, lastInvoiceNumber)

    const restored = await prepareShop({ ...record, file }, databaseFile)
    try {
      restored.goOnAbove(lastInvoice)
      await restored.replaceDamaged(databaseFile, this.#keptAs)
    } catch (failure) {
      restored.discard()
      recordError('recovery', failure)
      throw new AuthDomainError('DATABASE_UNAVAILABLE', backupMessages.recoveryFailed)
    }
    recordDiagnostic(
      'warn',
      'recovery',
      `The shop went back to ${file}. Its damaged database is ${this.#keptAs}`,
    )
    restart.afterAnswer()
  }

  returnToOther(): void {
    this.#shop.returnToOther?.()
    this.#shop.restart.afterAnswer()
  }

  /** For a hosted shop, which has no window. */
  async inWords(): Promise<string> {
    const { databaseFile } = this.#shop
    const found = await this.#find()
    const damage = `The shop's database ${databaseFile} is damaged.`
    if (!found) return `${damage} No sound backup of it was found.`
    return (
      `${damage} The newest sound backup is of ${found.record.createdAt}: ${basename(found.file)} in ` +
      `${dirname(found.file)}. ` +
      `Its last invoice is ${this.#lastInvoice(found).text}: before the shop sells again, set "nextNumber" of ` +
      '"InvoiceSequence" above the last one that was issued.'
    )
  }

  /** One search at a time. After one in vain, somebody may have put a backup into the folder. */
  async #find(): Promise<FoundBackup | undefined> {
    this.#search ??= findSoundBackup(this.#shop.databaseFile, this.#shop.findMirror)
    const found = await this.#search
    if (!found) this.#search = undefined
    return found
  }

  /** The counter of a damaged database can often still be read, and is newer than the backup's. */
  #lastInvoice({ file, record }: FoundBackup): KnownInvoice {
    const { databaseFile, otherDatabases = [] } = this.#shop
    const gapsLeft = countKeptDamaged(databaseFile)
    let known = { ...readBackedUpShop(file).lastInvoice, at: record.createdAt, gapsLeft }
    for (const counted of [databaseFile, ...otherDatabases])
      try {
        const { lastInvoice } = readBackedUpShop(counted)
        lastInvoiceAfter(known, lastInvoice.text) // refuses what can't be true, or is older
        known = { ...known, ...lastInvoice }
      } catch {} // what is known already stands
    return known
  }
}
