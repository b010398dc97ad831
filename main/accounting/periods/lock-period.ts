import type { AuthenticatedUser } from '#contract/access.ts'
import type { LockPeriodInput } from '#contract/accounting-periods.ts'
import type { AccountingStatus } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, isoNow, type Tx, updateRow } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { endOf } from '../calendar.ts'
import { requireEnabled } from '../journal/books.ts'
import { readStatus } from '../status.ts'
import { accountingSettings } from '../tables.ts'

/** No entry can be dated on or before this moment any more; null opens all the books. */
export const setLock = (tx: Tx, lockedThrough: string | null): void =>
  updateRow(tx, accountingSettings, ONLY_ROW, { lockedThrough })

/** Closes the books up to any moment in the past, without a record in the history of closed months. */
export function lockPeriod(db: Db, input: LockPeriodInput, actor: AuthenticatedUser): AccountingStatus {
  const through = endOf(input.through)
  return db.transaction(tx => {
    const { cutoverAt, lockedThrough } = requireEnabled(tx)
    if (through > isoNow()) throw refusal(accountingMessages.lockInFuture)
    if (cutoverAt && through < cutoverAt) throw refusal(accountingMessages.lockBeforeStart)
    if (lockedThrough && through <= lockedThrough) throw refusal(accountingMessages.lockedFurther)
    setLock(tx, through)
    recordChange(tx, {
      actor,
      action: 'accounting.period.lock',
      entity: 'Accounting',
      entityId: ONLY_ROW,
      newValue: { through: input.through },
    })
    return readStatus(tx)
  })
}
