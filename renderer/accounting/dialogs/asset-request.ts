import { localDayOf } from '#common/local-day-of.ts'
import { type CreateAssetInput, createAssetInputSchema } from '#contract/accounting-assets.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'

/** A fixed asset as typed. */
export interface AssetForm {
  readonly name: string
  readonly cost: string
  readonly salvage: string
  readonly vat: string
  readonly usefulLifeMonths: string
  readonly fundedFrom: CreateAssetInput['fundedFrom']
}

export const BLANK_ASSET: AssetForm = {
  name: '',
  cost: '',
  salvage: '0',
  vat: '0',
  usefulLifeMonths: '60',
  fundedFrom: 'cash',
}

/** What was bought before the books began was not paid out of today's cash. A half-typed year says nothing yet. */
export const isOwnedBefore = (day: string, startedAt: string | null): boolean =>
  /^[1-9]/.test(day) && startedAt !== null && day < localDayOf(new Date(startedAt))

export const assetRequest = (form: AssetForm, purchaseDate: string): CreateAssetInput => ({
  name: form.name,
  cost: parseDecimalInput(form.cost),
  salvage: parseDecimalInput(form.salvage),
  usefulLifeMonths: parseDecimalInput(form.usefulLifeMonths),
  purchaseDate,
  fundedFrom: form.fundedFrom,
  // what was paid for an opening asset, VAT included, lies before the books
  vat: form.fundedFrom === 'opening' ? 0 : parseDecimalInput(form.vat),
})

export const isUsefulLife = (text: string): boolean =>
  createAssetInputSchema.shape.usefulLifeMonths.safeParse(parseDecimalInput(text)).success

export function isAssetComplete(form: AssetForm): boolean {
  const { name, cost, salvage, vat = 0 } = assetRequest(form, '')
  return (
    name.trim() !== '' &&
    cost > 0 &&
    [cost, salvage, vat].every(isAmountInRange) &&
    isUsefulLife(form.usefulLifeMonths)
  )
}
