/*
 * Checks the books against the records of stock, customers, suppliers and assets. Pending postings
 * are written first, then books and records are read together, and if something happened in
 * between the whole run starts again. Each check sets a ledger balance beside the sum that the
 * records give, and the report is healthy only if all of them agree.
 */
import { count, sql } from 'drizzle-orm'
import type { IntegrityCheck, IntegrityReport } from '#contract/accounting-results.ts'
import type { Db } from '#main/runtime/index.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { accountingSettings, postingFailures } from '../tables.ts'
import { accountSums, netCredit, netDebit, withSystemKey } from './account-sums.ts'
import { JUST_HAPPENED, MAX_READINGS } from './just-happened.ts'
import { trialBalanceOf } from './trial-balance.ts'

type Expected = Pick<IntegrityCheck, 'id' | 'expectedCents'>

/** What the records behind the books say. */
const RECORDS = sql<Expected>`
  SELECT 'inventory' AS "id", ifnull(sum("valueCents"), 0) AS "expectedCents" FROM "ProductCostState"
  UNION ALL SELECT 'receivables', ifnull(sum("balanceCents"), 0) FROM "Customer"
  UNION ALL SELECT 'payables', ifnull(sum("balanceCents"), 0) FROM "Supplier"
  UNION ALL SELECT 'fixed_assets', ifnull(sum("costCents"), 0) FROM "FixedAsset" WHERE "status" <> 'disposed'
  UNION ALL SELECT 'depreciation', ifnull(sum("accumulatedCents"), 0) FROM "FixedAsset" WHERE "status" <> 'disposed'`

/**
 * Compares the books with these records, all as they are at one moment. If the shop has sold since the books were brought
 * up to date, that is done once more.
 */
export async function integrity(db: Db, passes: PostingPasses, reading = 1): Promise<IntegrityReport> {
  await passes.postPending()
  // These go in one call so that they show the same moment. Read one by one, a sale in between
  // would look like a difference.
  const [accounts, records, [failures], [settings], [newer]] = await db.readApart(
    accountSums(db, {}),
    RECORDS,
    db.select({ total: count() }).from(postingFailures),
    db.select({ enabled: accountingSettings.enabled }).from(accountingSettings),
    JUST_HAPPENED,
  )
  // Books that aren't enabled are not read again. The fifth reading is compared as it is, so a
  // busy shop can't keep this going for ever.
  if (settings?.enabled && newer?.total && reading < MAX_READINGS) return integrity(db, passes, reading + 1)
  const { totalDebitCents, totalCreditCents } = trialBalanceOf(accounts)
  // The keys must match the ids in RECORDS. Payables and depreciation grow on the credit side, so
  // they are netted the other way round.
  const ledger: Record<IntegrityCheck['id'], number> = {
    trial_balance: totalDebitCents,
    inventory: netDebit(withSystemKey(accounts, 'inventory')),
    receivables: netDebit(withSystemKey(accounts, 'receivables')),
    payables: netCredit(withSystemKey(accounts, 'payables')),
    fixed_assets: netDebit(withSystemKey(accounts, 'fixed_assets')),
    depreciation: netCredit(withSystemKey(accounts, 'accumulated_depreciation')),
  }
  const check = ({ id, expectedCents }: Expected): IntegrityCheck => {
    const ledgerCents = ledger[id]
    return { id, ok: ledgerCents === expectedCents, ledgerCents, expectedCents }
  }
  // The trial balance has no outside record: its debits are checked against its own credits.
  const checks = [check({ id: 'trial_balance', expectedCents: totalCreditCents }), ...records.map(check)]
  const pendingFailures = failures?.total ?? 0
  const enabled = settings?.enabled ?? false
  // Books that aren't enabled are never healthy, even if all the sums agree.
  const healthy = enabled && pendingFailures === 0 && checks.every(({ ok }) => ok)
  return { enabled, checks, pendingFailures, healthy }
}
