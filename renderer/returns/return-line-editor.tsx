import { type Dispatch, memo, type SetStateAction, useId } from 'react'
import { ProductName } from '#renderer/catalog/product-name.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { FormLineGrid, FormLineGridHeader } from '#renderer/ui/form-line-grid.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import {
  chosenLines,
  isReturnQuantity,
  type OriginalLine,
  type ReturnRow,
  returnRows,
  type TypedQuantities,
} from './return-draft.ts'

const RETURN_LINE_GRID = 'minmax(0, 1fr) 100px'

interface ReturnLineEditorProps {
  readonly lines: readonly OriginalLine[]
  readonly typed: TypedQuantities
  readonly onTypedChange: Dispatch<SetStateAction<TypedQuantities>>
}

/** How many of each product go back. A long list scrolls by itself, so the fields under it stay in view. */
export function ReturnLineEditor({ lines, typed, onTypedChange }: ReturnLineEditorProps) {
  const t = useT()
  return (
    <div
      data-missing={chosenLines(lines, typed).length === 0}
      className="max-h-[max(9rem,100dvh-28rem)] scroll-pt-11 overflow-y-auto rounded-medium border"
    >
      <FormLineGridHeader
        columns={RETURN_LINE_GRID}
        className="sticky top-0 border-b bg-raised px-4 py-2"
        labels={[{ label: t(common.product) }, { label: t(common.qty), kind: 'quantity' }]}
      />
      <div className="divide-y">
        {returnRows(lines).map(row => (
          <QuantityRow
            key={row.productId}
            {...row}
            text={typed[row.productId] ?? '0'}
            onTypedChange={onTypedChange}
          />
        ))}
      </div>
    </div>
  )
}

interface QuantityRowProps extends ReturnRow, Pick<ReturnLineEditorProps, 'onTypedChange'> {
  readonly text: string
}

/** Memoized: a document may have 500 products, and a keystroke changes one. */
const QuantityRow = memo(function QuantityRow(props: QuantityRowProps) {
  const { productId, name, nameAr, maximum, text, onTypedChange } = props
  const t = useT()
  const id = useId()
  // only marked: the refusal of a purchase's return doesn't say which product it means
  const isFaulty = !isReturnQuantity(text) || parseDecimalInput(text) > maximum
  return (
    <FormLineGrid columns={RETURN_LINE_GRID} className="px-4 py-1.5">
      <label htmlFor={id}>
        <ProductName className="font-medium wrap-anywhere" name={name} nameAr={nameAr} />{' '}
        <span className="whitespace-nowrap text-quiet tabular-nums">
          ({t(common.maxQty)} {maximum})
        </span>
      </label>
      <Input
        id={id}
        type="number"
        inputMode="numeric"
        autoComplete="off"
        className="text-right"
        aria-invalid={isFaulty || undefined}
        value={text}
        onChange={({ target: { value } }) => onTypedChange(typed => ({ ...typed, [productId]: value }))}
        // typing replaces the 0: a 2 in front of it would give 20
        onFocus={event => event.target.select()}
      />
    </FormLineGrid>
  )
})
