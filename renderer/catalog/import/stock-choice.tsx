/*
 * Offers to overwrite existing products' stock with the file's figures, and describes the effect
 * of the current choice.
 */
import type { ProductImportChoices, ProductImportPreviewResult } from '#contract/product-import.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { products } from '../product-labels.ts'

interface StockChoiceProps {
  readonly preview: ProductImportPreviewResult
  readonly choices: ProductImportChoices
  readonly isBusy: boolean
  readonly onChoose: (choices: ProductImportChoices) => void
}

/** Says what the import does to the stock, and lets the user have it set for existing products. */
export function StockChoice({ preview, choices, isBusy, onChoose }: StockChoiceProps) {
  const t = useT()
  // The mapping goes from header to field, so the field is searched among its values. Without a
  // stock column there is nothing to choose.
  if (!Object.values(preview.suggestedMapping).includes('initialStock')) return null
  const isUpdate = choices.duplicateSkuMode === 'update'
  // `replaceStock` can still be true after switching away from `update`. The box then shows
  // unchecked and disabled, and the earlier choice returns with `update`.
  const isReplaced = isUpdate && choices.replaceStock
  const description = isReplaced
    ? fill(t(products.stockReplaced), { count: preview.changedStockRows })
    : t(products.stockKept)
  return (
    <Checkbox
      checked={isReplaced}
      disabled={isBusy || !isUpdate}
      description={isBusy ? t(common.processing) : description}
      onCheckedChange={replaceStock => onChoose({ ...choices, replaceStock })}
    >
      {t(products.replaceStock)}
    </Checkbox>
  )
}
