import { useState } from 'react'
import type { SafeProductSummary } from '#contract/products.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { nameAndSku, ProductFinder, useFoundProducts } from './product-finder.tsx'

interface ProcurementProductFilterProps {
  /** A product's id; empty for all products. */
  readonly value: string
  readonly onChange: (productId: string) => void
}

/** Narrows the purchase report to one product. It is as wide as two fields. */
export function ProcurementProductFilter({ value, onChange }: ProcurementProductFilterProps) {
  const { found = [], hasFailed, find } = useFoundProducts()
  const [chosen, setChosen] = useState<SafeProductSummary>()
  // the report stays filtered after another search, so the list must go on showing by what
  const listed = chosen?.id === value && !found.some(({ id }) => id === value) ? [chosen, ...found] : found
  return (
    <ArabicBlock>
      <Field label="الصنف (اختياري)" error={hasFailed ? 'تعذر تحميل الأصناف.' : undefined}>
        {control => (
          <div className="grid grid-cols-2 gap-2">
            <ProductFinder placeholder="اسم أو SKU" onFind={find} />
            <Select
              {...control}
              options={[
                { value: '', text: 'جميع الأصناف' },
                ...listed.map(product => ({ value: product.id, text: nameAndSku(product) })),
              ]}
              value={value}
              onValueChange={productId => {
                setChosen(listed.find(({ id }) => id === productId))
                onChange(productId)
              }}
            />
          </div>
        )}
      </Field>
    </ArabicBlock>
  )
}
