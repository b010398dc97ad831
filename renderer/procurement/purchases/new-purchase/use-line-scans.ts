import { useState } from 'react'
import { useLookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { useBarcodeWedge } from '#renderer/sales/scanner/use-barcode-wedge.ts'
import { useKeyCount } from '#renderer/sales/scanner/use-key-count.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { findProducts } from './find-products.ts'
import type { BoughtProduct } from './purchase-draft.ts'

async function productWith(code: string): Promise<BoughtProduct | undefined> {
  const found = await findProducts(code)
  return (
    found.find(({ barcodes }) => barcodes.some(({ barcode }) => barcode === code)) ??
    found.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())
  )
}

interface LineScans {
  readonly enabled: boolean
  readonly add: (product: BoughtProduct, mayTakeFocus: boolean) => void
}

/** Adds scanned products, wherever the focus is. A field with `data-keeps-scan` takes a scan as its text. */
export function useLineScans({ enabled, add }: LineScans) {
  const [missed, setMissed] = useState<readonly string[]>([])
  const { inTurn } = useLookUps()
  const lookUp = useAction({ mayOverlap: true })
  const keyCount = useKeyCount()

  async function take(code: string, keysAtScan: number) {
    let product: BoughtProduct | undefined
    await lookUp.run(async () => {
      product = await productWith(code)
    })
    // moving the focus would cut the next scan in two
    if (product) add(product, keyCount.current === keysAtScan)
    setMissed(codes => [...codes.filter(other => other !== code), ...(product ? [] : [code])])
  }
  function onScan(code: string) {
    const keysAtScan = keyCount.current
    inTurn(() => take(code, keysAtScan))
  }
  useBarcodeWedge({
    enabled,
    onScan,
    onReject: (_, code) => onScan(code), // a SKU may hold signs that no barcode has
  })
  return {
    /** The codes that added nothing. */
    missed,
    clearMissed: () => setMissed([]),
    error: lookUp.error?.message,
  }
}
