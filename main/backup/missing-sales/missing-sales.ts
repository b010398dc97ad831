import type { AuthenticatedUser } from '#contract/access.ts'
import type { MissingSales as Notice } from '#contract/missing-sales.ts'
import { recordChange } from '#main/access/index.ts'
import { attempt, type DatabaseRuntime, ignoreDamage, isoNow, type Tx } from '#main/runtime/index.ts'
import { givenNumbers } from '#main/settings/index.ts'
import { invoiceSequences, purchaseInvoiceSequences } from '#main/settings/tables.ts'
import { shopStateOf } from '../backed-up-shop.ts'
import { lastInvoiceAfter } from '../last-invoice.ts'
import { isAhead, numbersAt, numbersBeside } from './known-numbers.ts'
import { type NumberNote, readNumberNote, writeNumberNote } from './number-note.ts'
import { countNumbersWithoutSale, findNotice, newestSale, removeNotice, settleLoss } from './sale-loss.ts'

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
