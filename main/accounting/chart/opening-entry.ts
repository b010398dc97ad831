/*
 * Writes the first journal entry of the books from the cash and bank amounts given, the value of
 * the stock and the balances of customers and suppliers. Each amount becomes a line through one
 * helper, and the opening balance account takes the difference, so the entry balances by
 * construction. Valuing the stock also moves the ledger cursor. All of it runs in the caller's
 * transaction, so the entry and the cursor stand or fall together.
 */
import { inArray, max, ne, sql } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import { alignCostQuantities, LEDGER_CURSOR, syncInventoryCostsTx } from '#main/catalog/index.ts'
import { inventoryMovements, productCostStates, stockBalances } from '#main/catalog/stock/tables.ts'
import { suppliers } from '#main/procurement/tables.ts'
import { SettingsRepository, type Tx } from '#main/runtime/index.ts'
import { customers } from '#main/sales/tables.ts'
import { accountIdOf, systemAccounts } from '../journal/books.ts'
import { type EntryLine, insertEntry } from '../journal/write-entry.ts'
import type { SystemKey } from './default-chart.ts'

interface OpeningBalances {
  readonly cashCents: number
  readonly bankCents: number
  readonly date: string
  readonly userId: string | null
}

/** Books what the shop has, is owed and owes. Every movement of the stock until now is covered by it. */
export function writeOpeningEntry(tx: Tx, { cashCents, bankCents, date, userId }: OpeningBalances): void {
  const accounts = systemAccounts(tx)
  const lines: EntryLine[] = []
  /** A debit; a negative amount is a credit. */
  function open(key: SystemKey, cents: number, party?: Pick<EntryLine, 'partyType' | 'partyId'>): void {
    if (cents === 0) return
    // 20000 becomes a debit of 20000 and a credit of 0; -29900 becomes a debit of 0 and a credit
    // of 29900.
    const amounts = { debitCents: Math.max(cents, 0), creditCents: Math.max(-cents, 0) }
    lines.push({ accountId: accountIdOf(accounts, key), ...amounts, ...party })
  }

  open('cash', cashCents)
  open('bank', bankCents)
  open('inventory', valueOfStock(tx))
  for (const { id, cents } of balancesIn(tx, customers))
    open('receivables', cents, { partyType: 'customer', partyId: id })
  // A positive supplier balance is what the shop owes, hence the credit.
  for (const { id, cents } of balancesIn(tx, suppliers))
    open('payables', -cents, { partyType: 'supplier', partyId: id })
  // Must come last, because it sums the lines so far. Debits of 189900 and credits of 29900 give
  // -160000, a credit. If they are equal already, no line is added.
  open('opening_balance', -sumOf(lines, line => line.debitCents - line.creditCents))
  if (lines.length > 0)
    insertEntry(tx, {
      date,
      userId,
      lines,
      description: 'Opening balances',
      sourceType: 'opening',
      sourceId: 'opening',
    })
}

const balancesIn = (tx: Tx, table: typeof customers | typeof suppliers) =>
  tx
    .select({ id: table.id, cents: table.balanceCents })
    .from(table)
    .where(ne(table.balanceCents, 0))
    .orderBy(table.seq)
    .all()

/** Of the products that have a balance. One without a cost record is worth nothing. */
function valueOfStock(tx: Tx): number {
  syncInventoryCostsTx(tx)
  const lastMovement =
    tx
      .select({ seq: max(inventoryMovements.seq) })
      .from(inventoryMovements)
      .get()?.seq ?? 0
  // Set to the newest movement, or 0 if there is none, so that movements already in the opening
  // value aren't booked again.
  new SettingsRepository(tx).set(tx, LEDGER_CURSOR, String(lastMovement))

  alignCostQuantities(tx)
  const { productId, valueCents } = productCostStates
  return (
    tx
      .select({ cents: sql<number>`ifnull(sum(${valueCents}), 0)` })
      .from(productCostStates)
      .where(inArray(productId, tx.select({ id: stockBalances.productId }).from(stockBalances)))
      .get()?.cents ?? 0
  )
}
