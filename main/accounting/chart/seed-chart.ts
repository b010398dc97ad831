import { eq } from 'drizzle-orm'
import { type Db, insertRow, prepared, type Slot, type Tx } from '#main/runtime/index.ts'
import { accounts } from '../tables.ts'
import { type ChartRow, DEFAULT_CHART } from './default-chart.ts'
import { NORMAL_SIDE } from './system-keys.ts'

export const accountByCode = prepared((db, code: Slot<string>) =>
  db.select({ id: accounts.id }).from(accounts).where(eq(accounts.code, code)),
)

/** Creates the accounts of the default chart that are missing. Whoever has such a code already is left alone. */
export function seedChart(tx: Tx): void {
  for (const { parent, ...row } of DEFAULT_CHART as readonly ChartRow[]) {
    if (accountByCode.get(tx, row.code)) continue
    insertRow(tx, accounts, {
      ...row,
      normalSide: row.normalSide ?? NORMAL_SIDE[row.type],
      parentId: parent && accountByCode.get(tx, parent)?.id,
      isPostable: row.systemKey !== undefined,
      isSystem: true,
    })
  }
}

/** For a database whose books are older than some of the accounts. */
export function seedMissingAccounts(db: Db): void {
  if (DEFAULT_CHART.some(({ code }) => !accountByCode.get(db, code))) db.transaction(seedChart)
}
