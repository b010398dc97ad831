import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import { addToCart } from '../cart/add-to-cart.ts'
import { keepNotice, settleNotice } from '../cart/notices.ts'
import type { LookUps } from '../cart/use-look-ups.ts'
import { useRegisterScans } from '../cart/use-missed-scans.ts'
import { BARCODE_MAX_LENGTH, BARCODE_MIN_LENGTH } from '../scanner/scanned-code.ts'
import type { EnteredSearch } from './product-search-box.tsx'
import { BARCODE_FIELD_ID, barcodeField, focusBarcode, searchField } from './register-fields.ts'
import { register } from './register-labels.ts'

interface ProductEntryProps {
  readonly isScanning: boolean
  readonly lookUps: LookUps
  readonly showError: (message: string | undefined) => void
}

/** Puts products into the cart: scanned, typed as a code, or picked from the search. */
export function useProductEntry({ isScanning, lookUps, showError }: ProductEntryProps) {
  const t = useT()
  /** What was entered last: a code, or a search. */
  const lastEntry = useRef('')
  /** The code that stands in its field again. */
  const refusedCode = useRef('')

  /** For another try at typing it, unless the next code has been entered, or is being typed. */
  function putBack(code: string) {
    const field = barcodeField()
    if (!field || field.value || code !== lastEntry.current) return
    field.value = code
    refusedCode.current = code
    if (field === document.activeElement) field.select()
  }

  /** Call when goods are found by name, which may be its own: entered again, it would charge them twice. */
  function forgetRefused() {
    const field = barcodeField()
    if (field && field.value === refusedCode.current) field.value = ''
    refusedCode.current = '' // typed anew, it waits to be entered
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
    lastEntry.current = code
    refusedCode.current = ''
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

  function beginByName(search: string) {
    showError(undefined)
    lastEntry.current = search
    forgetRefused()
  }

  function pick(product: SafeProductSummary, settled: string) {
    beginByName(settled)
    focusBarcode()
    lookUps.addInTurn(enteredAt => addToCart(product, { enteredAt, code: settled }))
  }

  /** Like a scan: the next entry can follow at once, and what adds nothing is named. */
  function search({ text, settled, matches, putBack }: EnteredSearch) {
    beginByName(text)
    const asked = Promise.allSettled([matches])
    lookUps.addInTurn(async enteredAt => {
      const [answer] = await asked
      const found = answer.status === 'fulfilled' ? answer.value : undefined
      const field = searchField()
      // else the next entry has begun, and may be half typed
      const isLatest = text === lastEntry.current && field === document.activeElement && !field?.value
      const [match] = found ?? []
      if (match && found?.length === 1) {
        if (isLatest) focusBarcode()
        return flushSync(() => addToCart(match, { enteredAt, code: settled }))
      }
      settleNotice([settled], enteredAt)
      if (answer.status === 'rejected') keepNotice(refusalLabel(answer.reason), text)
      else keepNotice(match ? register.chooseFromList : register.noMatchingProduct, text)
      if (isLatest) putBack(found)
      return false
    })
  }

  useRegisterScans({
    enabled: isScanning,
    barcodeFieldId: BARCODE_FIELD_ID,
    onScan: code => enterCode(code, false),
    onReject: reason =>
      keepNotice(reason === 'too-long' ? register.barcodeTooLong : register.barcodeUnsupported),
  })
  return { enterTyped: (text: string) => enterCode(text, true), pick, search, forgetRefused }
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
