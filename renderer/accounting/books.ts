import type { ReactNode } from 'react'
import { localDayOf } from '#common/local-day-of.ts'
import type {
  AccountSummary,
  AssetSummary,
  CostCenterSummary,
  JournalEntrySummary,
} from '#contract/accounting-results.ts'
import type { ReconAccount } from '#contract/bank-reconciliation.ts'

/** What the tabs and reports are asked for. It outlives them, so a period holds for all. */
export interface Filter {
  /** Days, such as `2026-12-31`; empty for an open side. */
  readonly from: string
  readonly to: string
  readonly journalPage: number
  /** Empty until one is chosen. */
  readonly ledgerAccountId: string
  /** As typed. */
  readonly budgetYear: string
  /** 0 for the whole year. */
  readonly budgetMonth: number
  readonly statementAccount: ReconAccount
  readonly statementDate: string
  /** The balance on the bank's statement, as typed. Nothing is loaded for it. */
  readonly statementBalance: string
}

export const firstFilter = (now: Date): Filter => ({
  from: '',
  to: '',
  journalPage: 1,
  ledgerAccountId: '',
  budgetYear: String(now.getFullYear()),
  budgetMonth: 0,
  statementAccount: 'bank',
  statementDate: localDayOf(now),
  statementBalance: '',
})

/** While a year is being typed, a date field gives days of the years 2, 20 and 202. */
export const isHalfTyped = ({ from, to, statementDate, budgetYear }: Filter): boolean =>
  [from, to, statementDate].some(day => day.startsWith('0')) || budgetYear.length < 4

/** What a dialog of the page is open for. */
export type Task =
  | { readonly kind: 'entry' | 'account' | 'center' | 'budget' | 'asset' }
  | { readonly kind: 'dispose'; readonly asset: AssetSummary }
  | { readonly kind: 'reverse'; readonly entry: JournalEntrySummary }

/** What the page gives its tabs and reports. */
export interface Books {
  readonly accounts: readonly AccountSummary[]
  readonly centers: readonly CostCenterSummary[]
  readonly canPost: boolean
  readonly canManage: boolean
  readonly filter: Filter
  readonly setFilter: (change: Partial<Filter>) => void
  readonly open: (task: Task) => void
  /** Sends a request that changes nothing here; a failure goes to the page's banner. */
  readonly run: (send: () => Promise<unknown>) => Promise<boolean>
  /**
   * Sends a change and then loads the page anew. The key stays the same until then, so that what is sent again after a
   * lost answer is recorded once.
   */
  readonly change: (send: (key: string) => Promise<unknown>) => Promise<boolean>
  readonly isChanging: boolean
  /** For a change that was sent from a dialog. */
  readonly reload: () => Promise<void>
  readonly showError: (text: string) => void
  readonly showNotice: (notice: ReactNode) => void
}
