import type { ProductImportChoices, ProductImportPreviewResult } from '#contract/product-import.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { fill, useT } from '#renderer/ui/language.ts'

const TEXTS = {
  replaceStock: {
    en: 'Also set the stock of existing products',
    ar: 'تعديل مخزون المنتجات الموجودة أيضاً',
  },
  kept: {
    en: 'The stock of existing products stays as it is. New products get theirs from the file.',
    ar: 'يبقى مخزون المنتجات الموجودة كما هو، وتأخذ المنتجات الجديدة مخزونها من الملف.',
  },
  replaced: {
    en: 'Products whose stock will change to the quantity in the file: {count}. Quantities of 0 or less change nothing.',
    ar: 'عدد المنتجات التي سيتغير مخزونها إلى الكمية الواردة في الملف: {count}. الكمية صفر أو أقل لا تغيّر شيئاً.',
  },
}

interface StockChoiceProps {
  readonly preview: ProductImportPreviewResult
  readonly choices: ProductImportChoices
  readonly isBusy: boolean
  readonly onChoose: (choices: ProductImportChoices) => void
}

/** Says what the import does to the stock, and lets the user have it set for existing products. */
export function StockChoice({ preview, choices, isBusy, onChoose }: StockChoiceProps) {
  const t = useT()
  if (!Object.values(preview.suggestedMapping).includes('initialStock')) return null
  const isUpdate = choices.duplicateSkuMode === 'update'
  const isReplaced = isUpdate && choices.replaceStock
  return (
    <Checkbox
      checked={isReplaced}
      disabled={isBusy || !isUpdate}
      description={isReplaced ? fill(t(TEXTS.replaced), { count: preview.changedStockRows }) : t(TEXTS.kept)}
      onCheckedChange={replaceStock => onChoose({ ...choices, replaceStock })}
    >
      {t(TEXTS.replaceStock)}
    </Checkbox>
  )
}
