/*
 * Builds the ids that lead from a fault to its input: tea's quantity is `purchase-tea-quantity`.
 */
import type { DraftLine, PurchaseDraft } from './purchase-draft.ts'

export type LineField = Exclude<keyof DraftLine, 'product'> | 'recoveryChoice'

export const fieldId = (field: keyof PurchaseDraft | 'search'): string => `purchase-${field}`
export const lineFieldId = (productId: string, field: LineField): string => `purchase-${productId}-${field}`
