import { type RefObject, useRef } from 'react'
import { UNSEEN_MS } from '#renderer/sales/cart/use-look-ups.ts'
import { useBarcodeWedge } from '#renderer/sales/scanner/use-barcode-wedge.ts'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { pause } from '#renderer/ui/pause.ts'
import { fieldId } from './field-ids.ts'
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
  /** Takes the focus, but no text: a quantity that is typed too early must not go to another line, or find other goods. */
  readonly restingPlace: RefObject<HTMLElement | null>
  readonly add: (product: BoughtProduct, mayTakeFocus: boolean) => void
}

/** Adds scanned products, wherever the focus is. A field with `data-keeps-scan` takes a scan as its text. */
export function useLineScans({ enabled, lookUps, restingPlace, add }: LineScans): void {
  const scanCount = useRef(0)
  const isResting = () => document.activeElement === restingPlace.current
  function onScan(code: string) {
    const count = ++scanCount.current
    restingPlace.current?.focus({ preventScroll: true })
    // not if the user has gone elsewhere, or if the next key is meant for later goods
    const isAwaited = () => count === scanCount.current && isResting()
    lookUps.enter({
      text: code,
      asked: productsWith(code),
      add: product => add(product, isAwaited()),
      async onMissed() {
        await pause(UNSEEN_MS)
        await lookUps.keysOver()
        if (isAwaited()) focusFieldById(fieldId('search')) // where goods without a code are found
      },
    })
  }
  function onKeys(over: Promise<void>) {
    const [count, wasResting] = [scanCount.current, isResting()]
    lookUps.waitForKeys(over, () => wasResting && count === scanCount.current)
  }
  useBarcodeWedge({
    enabled,
    onKeys,
    onScan,
    onReject: (_, code) => onScan(code), // a SKU may hold signs that no barcode has
  })
}
