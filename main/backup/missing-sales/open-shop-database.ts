import {
  DamagedDatabase,
  type DatabaseOptions,
  type DatabaseRuntime,
  ForeignRows,
  ignoreDamage,
  openReadyDatabase,
} from '#main/runtime/index.ts'
import { shopStateOf } from '../backed-up-shop.ts'
import { isAhead } from './known-numbers.ts'
import { readNumberNote } from './number-note.ts'
import { settleLoss } from './sale-loss.ts'

/** Opens the database of a shop, whose numbers go on above those that it may have lost. */
export function openShopDatabase(options: DatabaseOptions): DatabaseRuntime {
  const database = openReadyDatabase(options)
  try {
    goOnAboveNoted(database)
    return database
  } catch (failure) {
    database.disconnect()
    // nothing else would notice, and the shop would number its invoices by them
    throw failure instanceof ForeignRows ? new DamagedDatabase(database.filePath, failure) : failure
  }
}

/**
 * A database that was copied without its log, or whose log was deleted, is sound and lacks its newest sales. Customers
 * hold their invoices, so the numbers go on above them.
 */
function goOnAboveNoted({ client, filePath }: DatabaseRuntime): void {
  ignoreDamage('missing-sales', () => {
    const shop = shopStateOf(client)
    const note = readNumberNote(filePath)
    if (note?.origin !== shop.origin || !isAhead(note, shop)) return
    const last = { invoice: note.lastInvoice.number, purchase: note.lastPurchase }
    client.transaction(tx => settleLoss(tx, last, true))
  })
}
