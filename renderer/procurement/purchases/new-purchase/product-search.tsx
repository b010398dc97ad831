import { Search } from 'lucide-react'
import { memo, useRef, useState } from 'react'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import { CutName } from '#renderer/ui/cut-text.tsx'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MatchBox } from '#renderer/ui/match-box.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { purchases } from '../../purchase-labels.ts'
import { fieldId } from './field-ids.ts'
import { findProducts } from './find-products.ts'
import { newPurchase } from './new-purchase-labels.ts'
import type { BoughtProduct } from './purchase-draft.ts'

interface ProductSearchProps {
  readonly onPick: (product: BoughtProduct) => void
}

/** Finds the next line's product, among goods and supplies. Enter in the empty field ends the lines. */
export const ProductSearch = memo(function ProductSearch({ onPick }: ProductSearchProps) {
  const t = useT()
  const direction = useDirection()
  const [text, setText] = useState('')
  const [isOpen, setOpen] = useState(false)
  const search = text.trim()
  const latestSearch = useRef(search)
  latestSearch.current = search
  const found = useRequest(async () => ({ search, items: await findProducts(search) }), [search])
  const lookUp = useAction()
  const error = found.error ?? lookUp.error?.message

  function edit(typed: string) {
    setText(typed)
    setOpen(typed !== '')
    lookUp.clearError()
  }
  function pick(product: BoughtProduct) {
    edit('')
    onPick(product)
  }
  function enter(highlighted: BoughtProduct | undefined) {
    if (highlighted && found.value?.search === search) return pick(highlighted)
    if (!search) return focusFieldById(fieldId('purchaseDiscount'))
    // a quick Enter comes before the list has caught up; unseen, only a single match is taken
    void lookUp.run(async () => {
      const [first, second] = await findProducts(search)
      if (latestSearch.current !== search) return
      if (first && !second) return pick(first)
      setOpen(true)
      if (!first) focusFieldById(fieldId('search')) // selected, so that typing replaces it
    })
  }
  return (
    <MatchBox
      id={fieldId('search')}
      icon={<Search aria-hidden />}
      aria-label={t(purchases.searchProducts)}
      placeholder={`${t(purchases.searchProducts)}: ${t(newPurchase.searchPlaceholder)}`}
      maxLength={120}
      value={text}
      onChange={event => edit(event.target.value)}
      onClick={() => setOpen(true)}
      onBlur={() => setOpen(false)}
      matches={isOpen ? (error ? NONE : found.value?.items) : undefined}
      noMatch={error ?? t(newPurchase.noProductFound)}
      onOpenChange={setOpen}
      onPick={pick}
      onEnter={enter}
      row={product => (
        <>
          <span className="min-w-0 grow font-medium">
            <CutName>{resolveProductDisplayName(product, direction)}</CutName>
          </span>
          <bdi className="max-w-40 shrink-0 truncate font-mono text-tiny text-quiet">{product.sku}</bdi>
          <bdi className="min-w-16 shrink-0 text-right tabular-nums">
            {product.offeredPrice ? formatMoney(product.offeredPrice) : '—'}
          </bdi>
        </>
      )}
    />
  )
})

const NONE: readonly BoughtProduct[] = []
