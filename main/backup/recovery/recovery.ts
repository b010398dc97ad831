import { basename, dirname } from 'node:path'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import type { DamagedShopState, GoBackInput, RecoveryOffer } from '#contract/recovery.ts'
import {
  attempt,
  damagedNameOf,
  holdsData,
  isoNow,
  isSoundShop,
  keptDamaged,
  type Restart,
  recordDiagnostic,
  recordError,
} from '#main/runtime/index.ts'
import { readBackedUpShop } from '../backed-up-shop.ts'
import { resolveBackupsDirectory } from '../backup-folder.ts'
import type { FoundBackup } from '../find-backups.ts'
import { type KnownInvoice, lastInvoiceAfter } from '../last-invoice.ts'
import { numbersAt } from '../missing-sales/known-numbers.ts'
import { isKnownShop } from '../missing-sales/known-shop.ts'
import { readNumberNote } from '../missing-sales/number-note.ts'
import { prepareNewShop, prepareShop, type RestoredShop, removeUnfinished } from '../restored-shop.ts'
import { findSoundBackup } from './find-sound-backup.ts'

export interface DamagedShop {
  readonly databaseFile: string
  readonly restart: Restart
  /** Makes an empty database, for a shop whose own is gone. */
  readonly createDatabase?: (file: string) => void
  /** Where the device's other business may have gone on counting the same invoices. */
  readonly otherDatabases?: readonly string[]
  readonly findMirror?: () => Promise<string>
  /** Lets the next start open the other business. Present only if that was open last, and so holds the invoice numbers. */
  readonly returnToOther?: (() => void) | undefined
  /** The shop was open, and can open again as it is. */
  readonly mayReopen?: boolean
}

const NO_INVOICE = { number: 0, text: 'INV-000000' }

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

  /** Nothing in its own folder tells of this second business: the backups in the mirror may be anybody's. */
  get isNewHere(): boolean {
    const { databaseFile, returnToOther } = this.#shop
    return returnToOther !== undefined && !holdsData(databaseFile) && !isKnownShop(databaseFile)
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
    const isGone = !holdsData(databaseFile)
    return {
      isGone,
      keptAs: this.#keptAs,
      backupsFolder: resolveBackupsDirectory(databaseFile),
      backupAt: found?.record.createdAt ?? null,
      backupFolder: found ? dirname(found.file) : null,
      lastInvoice: (found || isGone) && !this.#otherKnowsLast(found) ? this.#lastInvoice(found).text : null,
      mayReturn: returnToOther !== undefined,
    }
  }

  async goBack({ lastInvoiceNumber }: GoBackInput): Promise<void> {
    const { databaseFile, restart } = this.#shop
    const found = await this.#find()
    if (!found) throw notFound(backupMessages.backupUnknown)
    const { file, record } = found
    const lastInvoice = this.#lastInvoiceBy(lastInvoiceNumber, found)

    const restored = await prepareShop({ ...record, file }, databaseFile)
    await this.#replaceDatabase(restored, lastInvoice)
    recordDiagnostic(
      'warn',
      'recovery',
      `The shop went back to ${file}. Its damaged database is ${this.#keptAs}`,
    )
    restart.afterAnswer()
  }

  /** Only where the database is gone: a damaged one may still be mended. Its backups stay. */
  async beginAnew({ lastInvoiceNumber }: GoBackInput): Promise<void> {
    const { createDatabase, databaseFile, restart } = this.#shop
    if (!createDatabase || holdsData(databaseFile)) throw refusal(backupMessages.shopStillThere)
    if (this.isNewHere)
      createDatabase(databaseFile) // the next start gives it the numbers of the business used before
    else {
      const lastInvoice = this.#lastInvoiceBy(lastInvoiceNumber, await this.#find())
      await this.#replaceDatabase(prepareNewShop(databaseFile, createDatabase), lastInvoice)
      recordDiagnostic('warn', 'recovery', `An empty shop took the place of ${databaseFile}, which was gone`)
    }
    restart.afterAnswer()
  }

  async #replaceDatabase(restored: RestoredShop, lastInvoice: number): Promise<void> {
    try {
      restored.goOnAbove(lastInvoice)
      await restored.replaceDamaged(this.#shop.databaseFile, this.#keptAs)
    } catch (failure) {
      restored.discard()
      recordError('recovery', failure)
      throw new AuthDomainError('DATABASE_UNAVAILABLE', backupMessages.recoveryFailed)
    }
  }

  returnToOther(): void {
    this.#shop.returnToOther?.()
    this.#shop.restart.afterAnswer()
  }

  /** For a hosted shop, which has no window. */
  async inWords(): Promise<string> {
    const { databaseFile } = this.#shop
    const found = await this.#find()
    const damage = `The shop's database ${databaseFile} is ${holdsData(databaseFile) ? 'damaged' : 'gone'}.`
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

  #lastInvoiceBy(typed: string | null, found: FoundBackup | undefined): number {
    const known = this.#lastInvoice(found)
    return this.#otherKnowsLast(found) ? known.number : lastInvoiceAfter(known, typed)
  }

  /** The business used before counts the same invoices, unless a backup from elsewhere is ahead of it. */
  #otherKnowsLast(found: FoundBackup | undefined): boolean {
    const { otherDatabases = [], returnToOther } = this.#shop
    if (!found || !this.isNewHere) return returnToOther !== undefined
    const { lastInvoice } = readBackedUpShop(found.file)
    return otherDatabases.flatMap(numbersAt).some(other => other.lastInvoice.number >= lastInvoice.number)
  }

  /** The counter of a damaged database can often still be read, and is newer than the backup's, as is what lies beside it. */
  #lastInvoice(found: FoundBackup | undefined): KnownInvoice {
    const { databaseFile, otherDatabases = [] } = this.#shop
    // the note has them in its number
    const gapsLeft = readNumberNote(databaseFile) ? 0 : keptDamaged(databaseFile).length
    const backedUp = found ? readBackedUpShop(found.file).lastInvoice : NO_INVOICE
    let known = { ...backedUp, at: found?.record.createdAt ?? isoNow(), gapsLeft }
    for (const { lastInvoice } of [databaseFile, ...otherDatabases].flatMap(numbersAt))
      try {
        lastInvoiceAfter(known, lastInvoice.text) // refuses what can't be true, or is older
        known = { ...known, ...lastInvoice }
      } catch {} // what is known already stands
    return known
  }
}
