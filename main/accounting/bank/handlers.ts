/*
 * Connects the two bank reconciliation channels to their functions. The view also gets the posting
 * passes, since it posts what is pending before it reads; accepting a statement works on posted
 * lines alone.
 */
import { type Db, type Handler, handler } from '#main/runtime/index.ts'
import type { PostingPasses } from '../posting/posting-passes.ts'
import { reconcileBank } from './reconcile-bank.ts'
import { reconciliationView } from './reconciliation-view.ts'

export const bankHandlers = (db: Db, passes: PostingPasses): readonly Handler[] => [
  handler('accounting:recon-view', 'accounting.read', query => reconciliationView(db, passes, query)),
  handler('accounting:reconcile-bank', 'accounting.post', (input, actor) => reconcileBank(db, input, actor)),
]
