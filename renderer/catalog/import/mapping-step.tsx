/*
 * Shows one row per column of the file, with a select for the product field it fills. The mapping
 * belongs to the caller: each change builds a new mapping and hands it up, and the selects then
 * follow the new prop. A column that isn't imported has no entry in the mapping; `ignore` exists
 * only as a value of the select.
 */
import { useId } from 'react'
import type { ProductImportMapping, ProductImportPreviewResult } from '#contract/product-import.ts'
import { PRODUCT_IMPORT_FIELDS } from '#contract/product-import-fields.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { products } from '../product-labels.ts'
import { importFieldLabel } from './import-field-labels.ts'

interface MappingStepProps {
  readonly preview: ProductImportPreviewResult
  readonly mapping: ProductImportMapping
  readonly onChange: (mapping: ProductImportMapping) => void
}

/** Maps each column of the file to a product field. */
export function MappingStep({ preview, mapping, onChange }: MappingStepProps) {
  const t = useT()
  // Combined with the column index, this ties each label to its own select even where two headers
  // are equal.
  const id = useId()
  const { headers, totalRows } = preview
  // A Map holds only the mapping's own entries, so a column headed `constructor` doesn't pick up a
  // property inherited from Object.
  const fields = new Map(Object.entries(mapping))
  const options = [
    { value: 'ignore' as const, text: t(common.optional) },
    ...PRODUCT_IMPORT_FIELDS.map(field => ({ value: field, text: t(importFieldLabel(field)) })),
  ]
  return (
    <>
      <p className="text-quiet">{fill(t(products.fileSize), { count: headers.length, total: totalRows })}</p>
      <ul className="min-h-0 divide-y overflow-y-auto rounded-medium border">
        {headers.map((header, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two columns can have the same header
          <li key={index} className="grid grid-cols-2 items-center gap-4 py-1.5 ps-4 pe-1.5">
            <label htmlFor={`${id}${index}`} className="wrap-anywhere">
              <bdi>{header}</bdi>
            </label>
            <Select
              id={`${id}${index}`}
              options={options}
              value={fields.get(header) ?? 'ignore'}
              onValueChange={field => {
                // Takes the column's old entry out first. From `{ Code: 'sku', Title: 'name' }`,
                // setting Code to `ignore` leaves `{ Title: 'name' }`.
                const { [header]: _, ...others } = mapping
                onChange(field === 'ignore' ? others : { ...others, [header]: field })
              }}
            />
          </li>
        ))}
      </ul>
    </>
  )
}
