/*
 * Lets the user type or scan a barcode and shows the matching product's SKU and name in a badge.
 * The request runs through the `lookup` action passed in by the page, so a barcode without a match
 * is thrown as an error there instead of being handled here. A ref holds the barcode submitted
 * last, and each response is compared with it before it may change the badge.
 */
import { ScanBarcode } from 'lucide-react'
import { type FormEvent, useRef, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { notFound } from '#contract/domain-error.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { useT } from '#renderer/ui/language.ts'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { products } from './product-labels.ts'
import type { ProductCatalog } from './use-product-catalog.ts'

interface BarcodeLookupProps {
  /** Its error is displayed by the page, not here. */
  readonly lookup: ProductCatalog['lookup']
}

/** Looks up a product by barcode. A scanner's trailing Enter submits the form. */
export function BarcodeLookup({ lookup }: BarcodeLookupProps) {
  const t = useT()
  const [text, setText] = useState('')
  const [match, setMatch] = useState<SafeProductSummary>()
  // A ref, not state: a pending request keeps the `text` it was submitted with in its closure, but
  // must see the newest submission here.
  const asked = useRef('')

  const lookupBarcode = (event: FormEvent) => {
    event.preventDefault()
    asked.current = text
    // Clears the old product first, so it doesn't stay beside a new barcode during the request or
    // after a miss.
    setMatch(undefined)
    lookup.run(async () => {
      const found = await ipcClient.products.findByBarcode(text)
      if (asked.current !== text) return // stale response: a newer scan has started
      if (!found) throw notFound(products.noProductMatchedBarcode)
      setMatch(found)
    })
  }
  return (
    <form noValidate className="flex min-w-0 grow items-center gap-2.5" onSubmit={lookupBarcode}>
      <SearchField
        label={t(products.barcodeLookupAria)}
        placeholder={t(products.exactBarcodeLookup)}
        icon={<ScanBarcode />}
        className="w-72 shrink-0"
        value={text}
        onValueChange={setText}
      />
      <Button type="submit">{t(products.lookup)}</Button>
      {match && (
        <Badge tone="accent" className="min-w-0">
          <CutText>{`${match.sku} · ${match.name}`}</CutText>
        </Badge>
      )}
    </form>
  )
}
