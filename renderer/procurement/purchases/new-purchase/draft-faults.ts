/*
 * Turns the draft of a purchase into a list of faults, each with the id of an input and the
 * message to show. Small predicates judge one entry each, and the rows of the form use some of
 * them too, so a field is marked by the same rule that stops the purchase. `faultsOf` applies them
 * in a fixed order, and the dialog points out the first. Totals must come from the same draft,
 * because tax is looked up by the position of a line.
 */
import type { PurchaseTotals } from '#common/purchase-totals.ts'
import { amountOutOfRange, isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import type { Label } from '#renderer/ui/language.ts'
import { purchases } from '../../purchase-labels.ts'
import { fieldId, type LineField, lineFieldId } from './field-ids.ts'
import { newPurchase } from './new-purchase-labels.ts'
import {
  type BoughtProduct,
  type DraftLine,
  type PurchaseDraft,
  paymentsOf,
  quantityOf,
  recoveryBpsOf,
} from './purchase-draft.ts'

/** An entry that would be refused. The service's refusal names no field, and there may be hundreds. */
export interface Fault {
  readonly fieldId: string
  readonly message: Label
  /** For the `{name}` in the message. */
  readonly product?: BoughtProduct
}

/**
 * The limits are inclusive: 500 lines pass, and the 501st is a fault.
 */
const MAX_LINES = 500
const MAX_PAYMENTS = 10
const MAX_QUANTITY = 10_000
const AMOUNT_FIELDS = ['purchaseDiscount', 'additionalCost', 'additionalTax', 'paymentAmount'] as const

/**
 * An empty text passes, so a missing price has to be found by `lacksPrice`.
 */
export const isAmount = (text: string): boolean => isAmountInRange(parseDecimalInput(text))

/**
 * No percentage counts as 0 here and passes; whether one is needed is asked separately. 100 % is
 * 10000 basis points, so 100.01 % is just too much.
 */
export function isRecovery(percent: string): boolean {
  const basisPoints = recoveryBpsOf(percent) ?? 0
  return basisPoints >= 0 && basisPoints <= 10_000
}

/**
 * Whole numbers from 1 to 10000. NaN fails as well, since it's no integer.
 */
export function isQuantity(line: DraftLine): boolean {
  const quantity = quantityOf(line)
  return Number.isInteger(quantity) && quantity >= 1 && quantity <= MAX_QUANTITY
}

/**
 * Without totals, or without a line at this index, the line counts as untaxed and no recovery is
 * asked for.
 */
export const isTaxed = (totals: PurchaseTotals | undefined, index: number): boolean =>
  (totals?.lines[index]?.taxCents ?? 0) > 0

/** Of a product whose price isn't known yet. Nothing is taken for free unasked. */
export const lacksPrice = (line: DraftLine): boolean => line.unitPrice === ''

export const lacksExpiry = (line: DraftLine): boolean => line.product.trackExpiry && !line.expiresAt

/** In the order in which they are pointed out. */
export function faultsOf(draft: PurchaseDraft, totals: PurchaseTotals | undefined): Fault[] {
  const ofField = (field: Parameters<typeof fieldId>[0], message: Label, isFaulty: boolean) =>
    isFaulty ? [{ fieldId: fieldId(field), message }] : []
  // The filter runs on the whole list, so `index` is still the line's place in the draft, as
  // `isTaxed` needs it.
  const ofLines = (field: LineField, message: Label, isFaulty: (line: DraftLine, index: number) => boolean) =>
    draft.lines
      .filter(isFaulty)
      .map(({ product }) => ({ fieldId: lineFieldId(product.id, field), message, product }))
  // A recovery of 0 is an answer; only an empty one is missing.
  const lacksRecovery = (line: DraftLine, index: number) =>
    isTaxed(totals, index) && recoveryBpsOf(line.recovery) === undefined
  // Lines are grouped by field, not by line: with tea first and milk second, milk's missing expiry
  // date still comes before tea's missing recovery.
  return [
    ...ofField('supplierId', purchases.selectSupplierAndProduct, !draft.supplierId),
    ...ofField('search', purchases.selectSupplierAndProduct, draft.lines.length === 0),
    ...ofField('search', newPurchase.tooManyLines, draft.lines.length > MAX_LINES),
    ...ofLines('expiresAt', newPurchase.expiryMissing, lacksExpiry),
    ...ofLines('quantity', newPurchase.quantityInvalid, line => !isQuantity(line)),
    ...ofLines('unitPrice', newPurchase.priceMissing, lacksPrice),
    ...ofLines('unitPrice', amountOutOfRange, line => !isAmount(line.unitPrice)),
    ...ofLines('recovery', newPurchase.recoveryInvalid, line => !isRecovery(line.recovery)),
    ...ofLines('recoveryChoice', newPurchase.recoveryMissing, lacksRecovery),
    ...AMOUNT_FIELDS.flatMap(field => ofField(field, amountOutOfRange, !isAmount(draft[field]))),
    ...ofField('additionalRecovery', newPurchase.recoveryInvalid, !isRecovery(draft.additionalRecovery)),
    ...ofField('paymentAmount', newPurchase.tooManyPayments, paymentsOf(draft).length > MAX_PAYMENTS),
  ]
}
