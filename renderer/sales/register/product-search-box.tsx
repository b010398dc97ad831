import { Search } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { CutName } from '#renderer/ui/cut-text.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { MatchBox } from '#renderer/ui/match-box.tsx'
import { TYPING_PAUSE_MS } from '#renderer/ui/use-request.ts'
import { SEARCH_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface ProductSearchBoxProps {
  readonly disabled: boolean
  readonly onPick: (product: SafeProductSummary) => void
  /** Enter came before the list: the only match is picked once it is found. */
  readonly onSearched: (match: Promise<SafeProductSummary | undefined>) => void
  readonly onError: (message: string) => void
}

const LIMIT = 8

async function fetchMatches(search: string): Promise<SafeProductSummary[]> {
  return (await ipcClient.products.list({ search, status: 'active', sortBy: 'name', pageSize: LIMIT })).items
}

/** Finds a product by a few letters of its name or code. */
export function ProductSearchBox({ disabled, onPick, onSearched, onError }: ProductSearchBoxProps) {
  const t = useT()
  const direction = useDirection()
  const [text, setText] = useState('')
  const [found, setFound] = useState<{ query: string; items: SafeProductSummary[] }>()
  const [isOpen, setOpen] = useState(false)
  const isAsking = useRef(false)
  const query = text.trim()
  const isAnswered = found?.query === query

  useEffect(() => {
    if (!query || isAnswered) return
    let isStale = false
    const search = () =>
      fetchMatches(query).then(
        items => isStale || setFound({ query, items }),
        () => undefined, // the list stays as it was; Enter asks again and shows the failure
      )
    const timer = setTimeout(search, TYPING_PAUSE_MS)
    return () => {
      isStale = true
      clearTimeout(timer)
    }
  }, [query, isAnswered])

  function edit(typed: string) {
    setText(typed)
    setOpen(true)
    if (!typed.trim()) setFound(undefined)
  }
  function pick(product: SafeProductSummary) {
    edit('')
    onPick(product)
  }
  function enter(highlighted: SafeProductSummary | undefined) {
    if (!query || isAsking.current) return // a second Enter would add the only match twice
    if (highlighted && isAnswered) return pick(highlighted)
    onSearched(onlyMatch())
  }
  async function onlyMatch(): Promise<SafeProductSummary | undefined> {
    isAsking.current = true
    try {
      const items = await fetchMatches(query)
      if (items.length === 1) {
        edit('')
        return items[0]
      }
      setFound({ query, items })
      setOpen(true)
      onError(t(items.length > 0 ? register.chooseFromList : register.noMatchingProduct))
    } catch (failure) {
      onError(toAuthError(failure, direction).message)
    } finally {
      isAsking.current = false
    }
    return undefined
  }
  return (
    <MatchBox
      id={SEARCH_FIELD_ID}
      icon={<Search aria-hidden />}
      placeholder={t(register.searchPlaceholder)}
      readOnly={disabled}
      value={text}
      onChange={event => edit(event.target.value)}
      onFocus={() => setOpen(isAnswered)}
      onBlur={() => setOpen(false)}
      matches={isOpen ? found?.items : undefined}
      noMatch={t(register.noMatchingProduct)}
      onOpenChange={setOpen}
      onPick={pick}
      onEnter={enter}
      row={product => (
        <>
          <div className="min-w-0 grow">
            <p className="font-medium">
              <CutName>{resolveProductDisplayName(product, direction)}</CutName>
            </p>
            <p className="flex gap-3 text-tiny text-quiet">
              <bdi className="truncate font-mono">{product.sku}</bdi>
              <span className={product.quantityOnHand > 0 ? 'shrink-0' : 'shrink-0 font-semibold text-warn'}>
                {t(register.stockShort)} <bdi>{product.quantityOnHand}</bdi>
              </span>
            </p>
          </div>
          <bdi className="font-semibold tabular-nums">{formatMoney(product.sellingPrice)}</bdi>
        </>
      )}
    />
  )
}
