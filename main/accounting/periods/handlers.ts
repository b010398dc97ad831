import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { closeYear } from './close-year.ts'
import { lockPeriod } from './lock-period.ts'
import { closeMonth, listMonthCloses, reopenMonth } from './month-closes.ts'

/** Whoever is answered with the status must be allowed to read it. */
const MANAGE_AND_READ = ['accounting.manage', 'accounting.read'] as const

/** All that waits, however old, is posted before a period is closed: later, it could only be dated after its end. */
export const periodHandlers = (db: Db, passes: PostingPasses): readonly Handler[] => [
  handler('accounting:month-closes', 'accounting.read', () => listMonthCloses(db)),
  handler('accounting:close-month', MANAGE_AND_READ, async (input, actor) => {
    await passes.postAll()
    return closeMonth(db, input, actor)
  }),
  handler('accounting:reopen-month', MANAGE_AND_READ, (input, actor) => reopenMonth(db, input, actor)),
  handler('accounting:lock-period', MANAGE_AND_READ, async (input, actor) => {
    await passes.postAll()
    return lockPeriod(db, input, actor)
  }),
  handler('accounting:close-year', 'accounting.manage', async (input, actor) => {
    await passes.postAll()
    return closeYear(db, input, actor)
  }),
]
