/*
 * Offers a full posting pass on request and the list of failed postings; the passes object comes
 * from outside, so requests share it.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import { listFailures } from './posting-failures.ts'
import type { PostingPasses } from './posting-passes.ts'

export const postingHandlers = (db: Db, passes: PostingPasses): readonly Handler[] => [
  handler('accounting:reconcile', 'accounting.manage', () => passes.postPending({ full: true })),
  handler('accounting:failures', 'accounting.read', () => listFailures(db)),
]
