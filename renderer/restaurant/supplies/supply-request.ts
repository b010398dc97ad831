/*
 * Turns a supply into the text fields of the form, and the form back into a request that creates
 * or updates a product. An update merges three states: the record the form was opened with, the
 * record as stored now, and the entries.
 */
import type { SafeUnitSummary } from '#contract/catalog.ts'
import { refusal } from '#contract/domain-error.ts'
import {
  type CreateProductInput,
  MAX_STOCK_LEVEL,
  type SafeProductSummary,
  type UpdateProductInput,
} from '#contract/products.ts'
import { unchangedProduct } from '#renderer/catalog/unchanged-product.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'
import { parseMoneyAmount } from '#renderer/ui/decimal-text.ts'
import { generatedSku } from '../generated-sku.ts'
import { supplies } from './supply-labels.ts'

export interface SupplyForm {
  readonly name: string
  readonly unitId: string
  readonly purchasePrice: string
  /** Digits only. */
  readonly alertLevel: string
}

export const supplyForm = (
  supply: SafeProductSummary | undefined,
  units: readonly SafeUnitSummary[],
): SupplyForm => ({
  name: supply?.name ?? '',
  unitId: supply?.unit.id ?? units[0]?.id ?? '',
  purchasePrice: String(supply?.purchasePrice ?? 0),
  alertLevel: String(supply?.minStock ?? 0),
})

/**
 * The request that creates a supply, or updates the one that the form was opened with and that may have changed since;
 * throws a refusal for an invalid form.
 */
export function supplyRequest(
  entries: SupplyForm,
  opened?: SafeProductSummary,
  supply = opened,
  sent: readonly SupplyForm[] = [],
): CreateProductInput | UpdateProductInput {
  // Fields the user left alone come from the stored record. Opened with 0.35 and 200, stored as
  // 0.45 and 200, entered as 0.35 and 300: only the alert level has changed, so the result is 0.45
  // and 300.
  const form = { ...supplyForm(supply, []), ...changedFields(supplyForm(opened, []), sent, entries) }
  const entered = {
    name: form.name.trim(),
    unitId: form.unitId,
    purchasePrice: parseMoneyAmount(form.purchasePrice),
    minStock: Number(form.alertLevel),
  }
  // The first check that fails is the one reported.
  if (!entered.name) throw refusal(supplies.nameMissing)
  if (!entered.unitId) throw refusal(supplies.unitMissing)
  if (!isAmountInRange(entered.purchasePrice)) throw refusal(supplies.priceInvalid)
  if (entered.minStock > MAX_STOCK_LEVEL) throw refusal(supplies.alertLevelInvalid)

  // The order matters: `entered` comes last and replaces the stored values of its four fields.
  if (supply) return { ...unchangedProduct(supply), ...entered }
  return {
    ...entered,
    sku: generatedSku('SUP'),
    itemKind: 'supply',
    sellingPrice: 0,
    initialStock: 0,
    trackExpiry: false,
    isActive: true,
    barcodes: [],
    priceLevels: [],
  }
}
