import { useBarcodeWedge } from '#renderer/sales/scanner/use-barcode-wedge.ts'
import { useKeyCount } from '#renderer/sales/scanner/use-key-count.ts'
import { findProducts } from './find-products.ts'
import type { LookUpsOfLines } from './line-look-ups.ts'
import type { BoughtProduct } from './purchase-draft.ts'

async function productsWith(code: string): Promise<BoughtProduct[]> {
  const found = await findProducts(code)
  const product =
    found.find(({ barcodes }) => barcodes.some(({ barcode }) => barcode === code)) ??
    found.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())
  return product ? [product] : []
}

interface LineScans {
  readonly enabled: boolean
  readonly lookUps: LookUpsOfLines
  readonly add: (product: BoughtProduct, mayTakeFocus: boolean) => void
}

/** Adds scanned products, wherever the focus is. A field with `data-keeps-scan` takes a scan as its text. */
export function useLineScans({ enabled, lookUps, add }: LineScans): void {
  const keyCount = useKeyCount()
  function onScan(code: string) {
    const keysAtScan = keyCount.current
    lookUps.enter({
      text: code,
      asked: productsWith(code),
      // moving the focus would cut the next scan in two
      add: product => add(product, keyCount.current === keysAtScan),
    })
  }
  useBarcodeWedge({
    enabled,
    onScan,
    onReject: (_, code) => onScan(code), // a SKU may hold signs that no barcode has
  })
}
