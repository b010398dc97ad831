/*
 * Two calls for matching the ledger against a statement: one reads the view of an account at a
 * date, the other writes the reconciliation. The write repeats the account and date of the view
 * and adds the statement's balance and the matched lines.
 */
import { z } from 'zod'
import { isoDate, ledgerIdSchema } from './accounting.ts'
import type { ReconciliationView } from './accounting-results.ts'
import { defineChannels, typed } from './channel.ts'
import { accountingMessages } from './messages/accounting-messages.ts'
import { schemaText } from './messages/schema-texts.ts'

const reconAccount = z.enum(['bank', 'card_clearing'])
export type ReconAccount = z.infer<typeof reconAccount>

const reconViewQuerySchema = z.object({ account: reconAccount, statementDate: isoDate })
export type ReconViewQuery = z.infer<typeof reconViewQuerySchema>

/**
 * The balance may be negative, as for an overdrawn account. At least one line must be matched.
 */
const reconcileInputSchema = reconViewQuerySchema.extend({
  statementBalance: z.number().min(-1_000_000_000).max(1_000_000_000),
  /** The journal lines that the statement shows as well. */
  lineIds: z.array(ledgerIdSchema).min(1).max(10_000, schemaText(accountingMessages.tooManyLines)),
})
export type ReconcileInput = z.infer<typeof reconcileInputSchema>

/**
 * The results carry a TypeScript type rather than one of this module's zod schemas; only the
 * requests have schemas here.
 */
export const bankReconciliationChannels = defineChannels({
  accountingReconView: {
    channel: 'accounting:recon-view',
    api: 'accounting.reconciliationView',
    does: 'reads',
    browsers: 'signed in',
    request: reconViewQuerySchema,
    result: typed<ReconciliationView>(),
    answeredInPieces: true,
  },
  accountingReconcileBank: {
    channel: 'accounting:reconcile-bank',
    api: 'accounting.reconcileBank',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: reconcileInputSchema,
    result: typed<{ id: string }>(),
  },
})
