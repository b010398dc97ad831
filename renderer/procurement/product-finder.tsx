import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isolated } from '#common/unicode-text.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { useAction } from '#renderer/ui/use-action.ts'

const MAX_FOUND = 25

/** The first products by name, disabled ones too. A failed search keeps what the one before it found. */
export function useFoundProducts() {
  const [found, setFound] = useState<readonly SafeProductSummary[]>()
  const { error, run } = useAction()
  const find = (search: string) =>
    run(async () => {
      const { items } = await ipcClient.products.list({ search, status: 'all', pageSize: MAX_FOUND })
      setFound(items)
    })
  return { found, hasFailed: error !== undefined, find }
}

// isolated: name and SKU may be in different scripts
export const nameAndSku = ({ name, sku }: SafeProductSummary): string => `${isolated(name)} · ${sku}`

interface ProductFinderProps {
  readonly placeholder: string
  readonly onFind: (search: string) => void
}

/** A search field with its button. */
export function ProductFinder({ placeholder, onFind }: ProductFinderProps) {
  const t = useT()
  const [search, setSearch] = useState('')
  return (
    <div className="flex min-w-0 gap-2">
      <LocaleTextInput
        type="search"
        className="[&::-webkit-search-cancel-button]:grayscale"
        aria-label={placeholder}
        placeholder={placeholder}
        autoComplete="off"
        value={search}
        onChange={event => setSearch(event.target.value)}
        onKeyDown={event => {
          if (event.key !== 'Enter') return
          event.preventDefault() // or it would send the form around the field
          onFind(search)
        }}
      />
      <Button onClick={() => onFind(search)}>{t(common.search)}</Button>
    </div>
  )
}
