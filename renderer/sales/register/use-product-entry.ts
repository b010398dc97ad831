import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import { addToCart } from '../cart/add-to-cart.ts'
import { keepNotice } from '../cart/notices.ts'
import type { LookUps } from '../cart/use-look-ups.ts'
import { useRegisterScans } from '../cart/use-missed-scans.ts'
import { BARCODE_MAX_LENGTH, BARCODE_MIN_LENGTH } from '../scanner/scanned-code.ts'
import { BARCODE_FIELD_ID, barcodeField, focusBarcode, SEARCH_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'

interface ProductEntryProps {
  readonly isScanning: boolean
  readonly lookUps: LookUps
  readonly showError: (message: string | undefined) => void
}

/** Puts products into the cart: scanned, typed as a code, or picked from the search. */
export function useProductEntry({ isScanning, lookUps, showError }: ProductEntryProps) {
  const t = useT()
  const lastCode = useRef('')

  /** For another try at typing it, unless the next code has been entered, or is being typed. */
  function putBack(code: string) {
    const field = barcodeField()
    if (!field || field.value || code !== lastCode.current) return
    field.value = code
    if (field === document.activeElement) field.select()
  }

  /** The notice names what was scanned: put back, it would only be in the way. */
  function refuse(code: string, isTyped: boolean, reason: Label, about = code): false {
    keepNotice(reason, about)
    if (isTyped) putBack(code)
    return false
  }

  function enterCode(text: string, isTyped: boolean) {
    const code = text.trim()
    if (!code) return
    showError(undefined)
    lastCode.current = code
    // now, not when the answer comes: by then the next scan may have begun
    const field = barcodeField()
    if (field) field.value = ''
    focusBarcode()
    lookUps.addInTurn(lookUp(code, isTyped))
  }

  /** Asks at once, so that scans don't wait for each other's answers. The result adds the product. */
  function lookUp(code: string, isTyped: boolean): (enteredAt: number) => boolean | Promise<boolean> {
    if (code.length > BARCODE_MAX_LENGTH) return () => refuse(code, isTyped, register.barcodeTooLong, '')
    if (code.length < BARCODE_MIN_LENGTH)
      return () => {
        showError(t(register.barcodeLengthInvalid)) // typed: no scan is as short
        putBack(code)
        return false
      }
    const asked = Promise.allSettled([findByCode(code)])
    return async enteredAt => {
      const [answer] = await asked
      if (answer.status === 'rejected') return refuse(code, isTyped, refusalLabel(answer.reason))
      const found = answer.value
      if (!found?.isActive) return refuse(code, isTyped, register.noProductBarcode)
      return flushSync(() => addToCart(found, { enteredAt, code }))
    }
  }

  function pick(product: SafeProductSummary) {
    showError(undefined)
    focusBarcode()
    lookUps.addInTurn(enteredAt => addToCart(product, { enteredAt }))
  }

  /** For a search that may not have its answer yet. Without a match it answers undefined, and says why itself. */
  function pickMatch(asked: Promise<SafeProductSummary | undefined>) {
    showError(undefined)
    lookUps.addInTurn(async enteredAt => {
      const match = await asked
      if (!match) return false
      // else the next code may be half typed by now
      if (document.activeElement?.id === SEARCH_FIELD_ID) focusBarcode()
      return flushSync(() => addToCart(match, { enteredAt }))
    })
  }

  useRegisterScans({
    enabled: isScanning,
    barcodeFieldId: BARCODE_FIELD_ID,
    onScan: code => enterCode(code, false),
    onReject: reason =>
      keepNotice(reason === 'too-long' ? register.barcodeTooLong : register.barcodeUnsupported),
  })
  return { enterTyped: (text: string) => enterCode(text, true), pick, pickMatch }
}

/** Finds a product by its barcode, else by its exact SKU: cashiers type the short code of goods without a label. */
async function findByCode(code: string): Promise<SafeProductSummary | undefined> {
  const scanned = await ipcClient.products.findByBarcode(code)
  if (scanned) return scanned
  const { items } = await ipcClient.products.list({
    search: code,
    status: 'active',
    sortBy: 'sku',
    pageSize: 100,
  })
  return items.find(({ sku }) => sku.toLowerCase() === code.toLowerCase())
}
