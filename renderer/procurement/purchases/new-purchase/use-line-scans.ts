import { useRef, useState } from 'react'
import { useLookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { useBarcodeWedge } from '#renderer/sales/scanner/use-barcode-wedge.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { findProducts } from './find-products.ts'
import type { BoughtProduct } from './purchase-draft.ts'

/** Longer than any quantity, however fast it is typed. */
const SHORTEST_CODE = 6

async function productWith(code: string): Promise<BoughtProduct | undefined> {
  const found = await findProducts(code)
  return (
    found.find(({ barcodes }) => barcodes.some(({ barcode }) => barcode === code)) ??
    found.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())
  )
}

/**
 * Adds scanned products while the focus is among the lines, so that a scan never becomes a quantity or a price.
 * `listeners` go on the element around the lines. A field with `data-keeps-scan` takes a scan as its text.
 */
export function useLineScans(add: (product: BoughtProduct, mayTakeFocus: boolean) => void) {
  const [isListening, setListening] = useState(false)
  const [missed, setMissed] = useState<readonly string[]>([])
  const { inTurn } = useLookUps()
  const lookUp = useAction({ mayOverlap: true })
  const keysStruck = useRef(0)

  async function take(code: string, keysAtScan: number) {
    let product: BoughtProduct | undefined
    await lookUp.run(async () => {
      product = await productWith(code)
    })
    // moving the focus would cut the next scan in two
    if (product) add(product, keysStruck.current === keysAtScan)
    setMissed(codes => [...codes.filter(other => other !== code), ...(product ? [] : [code])])
  }
  function onScan(code: string) {
    const keysAtScan = keysStruck.current
    inTurn(() => take(code, keysAtScan))
  }
  useBarcodeWedge({
    enabled: isListening,
    minLength: SHORTEST_CODE,
    onScan,
    onReject: (_, code) => onScan(code), // a SKU may hold signs that no barcode has
  })
  return {
    /** The codes that added nothing. */
    missed,
    clearMissed: () => setMissed([]),
    error: lookUp.error?.message,
    listeners: {
      onFocus: ({ target }: { target: Element }) => setListening(!target.matches('[data-keeps-scan]')),
      onBlur: () => setListening(false),
      onKeyDownCapture: () => void keysStruck.current++,
    },
  }
}
