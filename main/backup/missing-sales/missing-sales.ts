import type { AuthenticatedUser } from '#contract/access.ts'
import type { MissingSales as Notice } from '#contract/missing-sales.ts'
import { recordChange } from '#main/access/index.ts'
import {
  attempt,
  type DatabaseOptions,
  type DatabaseRuntime,
  ignoreDamage,
  isoNow,
  openReadyDatabase,
  type Tx,
} from '#main/runtime/index.ts'
import { type GivenNumbers, givenNumbers } from '#main/settings/index.ts'
import { invoiceSequences, purchaseInvoiceSequences } from '#main/settings/tables.ts'
import { shopStateOf } from '../backed-up-shop.ts'
import { lastInvoiceAfter } from '../last-invoice.ts'
import { numbersAt, numbersBeside } from './known-numbers.ts'
import { type NumberNote, readNumberNote, writeNumberNote } from './number-note.ts'
import { countNumbersWithoutSale, findNotice, newestSale, removeNotice, settleLoss } from './sale-loss.ts'

/** Opens the database of a shop, whose numbers go on above those that it may have lost. */
export function openShopDatabase(options: DatabaseOptions): DatabaseRuntime {
  const database = openReadyDatabase(options)
  try {
    goOnAboveNoted(database)
    return database
  } catch (failure) {
    database.disconnect()
    throw failure
  }
}

/**
 * A database that was copied without its log, or whose log was deleted, is sound and lacks its newest sales. Customers
 * hold their invoices, so the numbers go on above them.
 */
function goOnAboveNoted({ client, filePath }: DatabaseRuntime): void {
  ignoreDamage('missing-sales', () => {
    const note = readNumberNote(filePath)
    if (!note) return
    const shop = shopStateOf(client)
    if (note.origin !== shop.origin || !isAhead(note, shop)) return
    const last = { invoice: note.lastInvoice.number, purchase: note.lastPurchase }
    client.transaction(tx => settleLoss(tx, last, true))
  })
}

const isAhead = (one: GivenNumbers, other: GivenNumbers): boolean =>
  one.lastInvoice.number > other.lastInvoice.number || one.lastPurchase > other.lastPurchase

/** Notices that sales of the open shop are missing, and tells its owner. */
export class MissingSales {
  readonly #database: DatabaseRuntime
  readonly #otherDatabases: readonly string[]
  /** What the run before has left. */
  readonly #note: NumberNote | undefined

  /** `otherDatabases`: where the device's other business may have gone on counting the same invoices. */
  constructor(database: DatabaseRuntime, otherDatabases: readonly string[] = []) {
    this.#database = database
    this.#otherDatabases = otherDatabases
    goOnAboveNoted(database)
    this.#note = readNumberNote(database.filePath)
  }

  /** For e-invoicing, which knows how many documents it has signed that the database lacks, but not their numbers. */
  onUnknownEInvoices(tx: Tx, count: number): void {
    if (count > countNumbersWithoutSale(tx)) this.#leaveGap(tx, true)
  }

  /**
   * From now on, the numbers are noted. Without a note of this shop, its files are asked: the database may have come here
   * alone, which `isApart` knows from the keys that should lie on the same computer.
   */
  follow(isApart: () => boolean): void {
    const { client, filePath } = this.#database
    ignoreDamage('missing-sales', () => {
      const shop = shopStateOf(client)
      if (this.#note?.origin !== shop.origin) {
        const isOlder = numbersBeside(filePath).some(
          known => known.origin === shop.origin && isAhead(known, shop),
        )
        if (isOlder || isApart()) client.transaction(tx => this.#leaveGap(tx, isOlder))
      }
      // a note that can't be written fails no sale
      const note = () => attempt('missing-sales', () => writeNumberNote(filePath, shopStateOf(client)))
      client.afterEachCommit(() =>
        client.remember('missing-sales.note', [invoiceSequences, purchaseInvoiceSequences], note),
      )
      note()
    })
  }

  find(): Notice | null {
    return findNotice(this.#database.client)
  }

  /** The owner has read the notice. */
  confirm(actor: AuthenticatedUser): void {
    this.#database.client.transaction(tx => {
      if (!findNotice(tx)) return
      removeNotice(tx)
      recordChange(tx, { actor, action: 'sales.missing.confirm', entity: 'Sale' })
    })
  }

  /** Where no file knows the last number: a gap that no shop has filled meanwhile. */
  #leaveGap(tx: Tx, isCertain: boolean): void {
    const { filePath } = this.#database
    const known = [givenNumbers(tx), ...numbersBeside(filePath), ...this.#otherDatabases.flatMap(numbersAt)]
    const { lastInvoice } = known.reduce((highest, each) =>
      each.lastInvoice.number > highest.lastInvoice.number ? each : highest,
    )
    const at = newestSale(tx)?.completedAt ?? isoNow()
    settleLoss(tx, { invoice: lastInvoiceAfter({ ...lastInvoice, at }, null) }, isCertain)
  }
}
