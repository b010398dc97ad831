import type { PurchaseKind } from '#contract/supplier-accounts.ts'
import type { Db } from '#main/runtime/index.ts'
import { documentNumbers } from '#main/settings/index.ts'
import { purchaseInvoiceSequences } from '#main/settings/tables.ts'

/** The prefix of purchases is a setting; this one is fixed. */
const FIXED_PREFIX = { purchase: undefined, return: 'PUR-RET' } as const

const nextNumber = documentNumbers(purchaseInvoiceSequences)

/**
 * Takes the next number of the one counter that purchases and returns share. It commits by itself, so a number is
 * never issued twice, and a document that fails afterwards leaves a gap.
 */
export const nextPurchaseNumber = (db: Db, kind: PurchaseKind): string =>
  db.transaction(tx => nextNumber(tx, FIXED_PREFIX[kind]))
