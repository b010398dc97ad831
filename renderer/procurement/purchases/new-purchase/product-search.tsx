/*
 * Lets the user find a product by typing and hands the choice to `onPick`. A highlighted row that
 * belongs to the present text is picked at once; an Enter that comes before the list is passed to
 * `lookUps`, which answers later through the callbacks given to it. Since the user may have typed
 * on or left the field by then, those callbacks check the text and the focus before they touch
 * either.
 */
import { Search } from 'lucide-react'
import { memo, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import { CutName } from '#renderer/ui/cut-text.tsx'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MatchBox } from '#renderer/ui/match-box.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { purchases } from '../../purchase-labels.ts'
import { fieldId } from './field-ids.ts'
import { findProducts } from './find-products.ts'
import type { LookUpsOfLines } from './line-look-ups.ts'
import { newPurchase } from './new-purchase-labels.ts'
import type { BoughtProduct } from './purchase-draft.ts'
import { createSearchMeaning } from './search-meaning.ts'

interface ProductSearchProps {
  readonly isLocked: boolean
  readonly lookUps: LookUpsOfLines
  /**
   * `mayTakeFocus` is false if the user has moved on since Enter. `isFoundAgain` tells the
   * receiver not to count the product once more.
   */
  readonly onPick: (product: BoughtProduct, mayTakeFocus: boolean, isFoundAgain: boolean) => void
}

/** Finds the next line's product, among goods and supplies. Enter in the empty field ends the lines. */
export const ProductSearch = memo(function ProductSearch(props: ProductSearchProps) {
  const { isLocked, lookUps, onPick } = props
  const t = useT()
  const direction = useDirection()
  const [text, setText] = useState('')
  const [isOpen, setOpen] = useState(false)
  const search = text.trim()
  const [meaning] = useState(createSearchMeaning)
  // The answer carries the text it was asked for, so that `enter` can tell a list for the present
  // text from one for an earlier text.
  const found = useRequest(async () => ({ search, items: await findProducts(search) }), [search])
  const failure = useStore(lookUps.store, ({ inSearch }) => inSearch?.failure)
  const error = found.error ?? (failure && t(failure))
  // The effect only returns `leaveSearch`, so this runs as the cleanup: when the search is closed
  // or gets the look-ups of another form.
  useEffect(() => lookUps.leaveSearch, [lookUps])

  // Each change of the text goes through here, also the emptying after a pick, so that `meaning`,
  // the list and the look-ups stay in step.
  function edit(typed: string) {
    meaning.change(typed)
    setText(typed)
    setOpen(typed !== '')
    lookUps.clearSearch()
  }
  function enterSearch() {
    const entry = meaning.enter()
    lookUps.settle(entry.earlierText)
    return entry
  }
  function pick(product: BoughtProduct) {
    const isFoundAgain = enterSearch().find(product.id)
    lookUps.settle(search)
    edit('')
    onPick(product, true, isFoundAgain)
  }
  function enter(highlighted: BoughtProduct | undefined) {
    if (highlighted && found.value?.search === search) return pick(highlighted)
    // Text of blanks alone counts as empty, because `search` is trimmed.
    if (!search) return focusFieldById(fieldId('purchaseDiscount'))
    // a quick Enter comes before the list has caught up; unseen, only a single match is taken
    const { isRepeated, isTextLeft, find } = enterSearch()
    const field = document.activeElement
    // what is typed meanwhile, here or elsewhere, must not be cut in two
    const isAwaited = () => isTextLeft() && document.activeElement === field
    lookUps.enter({
      text: search,
      asked: findProducts(search),
      isRepeated,
      add(product) {
        // Both are read before `edit('')`, which reports a new text to `meaning` and so would
        // change what `isAwaited` answers.
        const [isFoundAgain, mayTakeFocus] = [find(product.id), isAwaited()]
        if (isTextLeft()) edit('')
        onPick(product, mayTakeFocus, isFoundAgain)
      },
      showInSearch(matchCount) {
        // False tells the caller that the outcome was not shown here, because the user is busy
        // with something else.
        if (!isAwaited()) return false
        setOpen(true)
        if (matchCount === 0) focusFieldById(fieldId('search')) // selected, so that typing replaces it
        return true
      },
    })
  }
  return (
    <MatchBox
      id={fieldId('search')}
      icon={<Search aria-hidden />}
      aria-label={t(purchases.searchProducts)}
      placeholder={`${t(purchases.searchProducts)}: ${t(newPurchase.searchPlaceholder)}`}
      maxLength={120}
      disabled={isLocked}
      value={text}
      onChange={event => edit(event.target.value)}
      onClick={() => setOpen(true)}
      onBlur={() => setOpen(false)}
      matches={isOpen && !isLocked ? (error ? NONE : found.value?.items) : undefined}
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

/**
 * An empty list is passed while there is an error to show; `undefined` is passed while the list is
 * closed.
 */
const NONE: readonly BoughtProduct[] = []
