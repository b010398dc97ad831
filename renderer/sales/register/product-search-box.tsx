import { Search } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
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

export interface ProductSearchBoxProps {
  /** `settled` is the search whose notice goes with it, if there is one. */
  readonly onPick: (product: SafeProductSummary, settled: string) => void
  readonly onSearch: (search: EnteredSearch) => void
}

/** Enter came before the list. */
export interface EnteredSearch {
  readonly text: string
  readonly settled: string
  readonly matches: Promise<SafeProductSummary[]>
  /** Puts the text back into its field, above what was found. */
  readonly putBack: (found?: SafeProductSummary[]) => void
}

const LIMIT = 8

async function fetchMatches(search: string): Promise<SafeProductSummary[]> {
  return (await ipcClient.products.list({ search, status: 'active', sortBy: 'name', pageSize: LIMIT })).items
}

/** Finds a product by a few letters of its name or code. */
export function ProductSearchBox({ onPick, onSearch }: ProductSearchBoxProps) {
  const t = useT()
  const direction = useDirection()
  const [text, setText] = useState('')
  const [found, setFound] = useState<{ query: string; items: SafeProductSummary[] }>()
  const [isOpen, setOpen] = useState(false)
  /** What was put back. A choice from its list or a correction settles its notice, until the field is left. */
  const earlier = useRef('')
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
    onPick(product, take())
  }
  function enter(highlighted: SafeProductSummary | undefined) {
    if (!query) return
    if (highlighted && isAnswered) return pick(highlighted)
    const putBack = (items?: SafeProductSummary[]) => {
      edit(query)
      if (!items) return
      setFound({ query, items })
      earlier.current = query
    }
    onSearch({ text: query, settled: take(), matches: fetchMatches(query), putBack })
  }
  /** Empties the field for the next entry. */
  function take(): string {
    const settled = earlier.current || query
    earlier.current = ''
    edit('')
    return settled
  }
  return (
    <MatchBox
      id={SEARCH_FIELD_ID}
      icon={<Search aria-hidden />}
      placeholder={t(register.searchPlaceholder)}
      value={text}
      onChange={event => edit(event.target.value)}
      onFocus={() => setOpen(isAnswered)}
      onBlur={() => {
        earlier.current = ''
        setOpen(false)
      }}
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
