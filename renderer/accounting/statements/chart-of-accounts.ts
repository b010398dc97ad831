/*
 * Lists the accounts by code, name and type, in the order in which they come. It has no amounts,
 * subtitle or footer.
 */
import type { AccountSummary } from '#contract/accounting-results.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { accounting, accountTypes } from '../accounting-labels.ts'
import type { Filter } from '../books.ts'
import { accountName, type Translate } from '../names.ts'
import { columnsOf, type Statement } from './statement.ts'

/**
 * The filter is taken but unused, since the list doesn't depend on a period. An inactive account
 * stays in the list with a mark behind its name, and one that can't be posted to looks like a
 * group heading.
 */
export const chartOfAccounts = (accounts: readonly AccountSummary[], _: Filter, t: Translate): Statement => ({
  title: t(accounting.tabAccounts),
  fileName: 'chart-of-accounts',
  sheets: [
    {
      columns: columnsOf(t, [accounting.code, common.name, common.type]),
      rows: accounts.map(account => ({
        cells: [
          account.code,
          account.isActive ? accountName(account, t) : `${accountName(account, t)} (—)`,
          t(accountTypes[account.type]),
        ],
        look: account.isPostable ? undefined : 'group',
      })),
    },
  ],
})
