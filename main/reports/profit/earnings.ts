import {
  type AccountSums,
  beforeBooks,
  incomeStatementOf,
  readAccountingSettings,
} from '#main/accounting/index.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'
import type { Period } from '../period.ts'
import { salesTotals } from '../sales/sales-totals.ts'
import { goodsCosts } from './goods-costs.ts'
import { type OtherMoney, otherMoney } from './other-money.ts'
import { type SalesFinancialFacts, salesFinancialFacts } from './sales-financial-facts.ts'

/** What the shop's documents say of a period. */
type Records = Pick<SalesFinancialFacts, 'revenueCents' | 'costCents'> & OtherMoney

interface Earnings {
  /** By the documents. Null where the cost of something sold isn't known, and so is the net profit. */
  readonly grossCents: number | null
  readonly netCents: number | null
  readonly incomeCents: number
  readonly expenseCents: number
  /** Null where the period ends before the books began. */
  readonly ledgerGrossCents: number | null
  /** By how much the documents since then differ from the books. */
  readonly differenceCents: number | null
  /** Set where the shop had traded in the period before. */
  readonly booksBeganAt: string | undefined
}

/**
 * What a period earned, from its documents and what `reportedProfitAndLoss` has read of it. The documents count until the
 * books began, and the books from that day on, with all that was entered by hand.
 */
export async function earningsOf(
  db: Db,
  period: Period,
  records: Records,
  accounts: readonly AccountSums[],
): Promise<Earnings> {
  const { cutoverAt } = readAccountingSettings(db)
  const hasBooks = cutoverAt !== null && cutoverAt <= period.to
  const before = hasBooks ? await readRecords(db, beforeBooks(db, period)) : records
  const ledger = incomeStatementOf(accounts)
  const incomeCents = before.incomeCents + ledger.otherIncomeCents
  const expenseCents = before.expenseCents + ledger.expenseCents - ledger.cogsCents
  const [grossCents, grossBeforeCents] = [grossOf(records), grossOf(before)]
  const isKnown = grossCents !== null && grossBeforeCents !== null
  return {
    grossCents,
    netCents: isKnown ? grossBeforeCents + ledger.grossProfitCents + incomeCents - expenseCents : null,
    incomeCents,
    expenseCents,
    ledgerGrossCents: hasBooks ? ledger.grossProfitCents : null,
    differenceCents: hasBooks && isKnown ? grossCents - grossBeforeCents - ledger.grossProfitCents : null,
    booksBeganAt: hasBooks && Object.values(before).some(cents => cents !== 0) ? cutoverAt : undefined,
  }
}

const grossOf = ({ revenueCents, costCents }: Records): number | null =>
  costCents === null ? null : revenueCents - costCents

/** Nothing that was completed before the books began can change any more, so this may be read later than the rest. */
async function readRecords(db: Db, period: Period): Promise<Records> {
  const [total, costs, [money]] = await db.readApart(
    salesTotals(period),
    goodsCosts(period),
    otherMoney(period),
  )
  const { revenueCents, costCents } = await salesFinancialFacts(db, total, [], costs)
  return { revenueCents, costCents, ...mustExist(money) }
}
