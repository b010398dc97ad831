import { createStore } from 'zustand/vanilla'
import type { CartTotals } from '#common/cart-totals.ts'
import { normaliseExemptionCode, type VatCategory } from '#common/vat-exemptions.ts'
import { getRestaurantCashierNote } from '#contract/sale-notes.ts'
import type { SaleType } from '#contract/sale-record.ts'
import type { CartLineInput } from '#contract/sales.ts'
import { forgetUnanswered } from '#renderer/ui/send-once.ts'
import { type CartProduct, lineAfterAdding, type RegisterCartLine, withLine } from './cart-line.ts'
import { cartInputOf, totalsOf } from './cart-pricing.ts'
import { resumedLines, resumedSaleDiscount, type SuspendedSale } from './resumed-sale.ts'

/** What the request key of the cart's sale is about. */
export const SALE = 'sale'

interface Cart {
  readonly lines: readonly RegisterCartLine[]
  /** The key of the line that the quantity keys act on. */
  readonly selectedLineId: string | null
  readonly saleType: SaleType
  readonly customerId: string | null
  readonly customerName: string | null
  readonly saleDiscount: number
  /** The café's note, for staff only. */
  readonly orderNote: string
  /** The suspended sale that this cart resumes. */
  readonly activeSaleId: string | null
  /** Made for this cart's business buyer, so that a second try of the sale makes no second one. */
  readonly newCustomer: { readonly id: string; readonly entries: string } | null
  /** The cart has been sent as a sale, and may have been recorded. */
  readonly isUnanswered: boolean
}

export interface RegisterState extends Cart {
  readonly lastCompletedSaleId: string | null
  addProduct(product: CartProduct): void
  setQuantity(key: string, quantity: number): void
  setManualAddition(key: string, text: string): void
  setLineTax(key: string, category: VatCategory, exemptionCode: string | null): void
  setLineDiscount(key: string, discount: number): void
  removeLine(key: string): void
  selectLine(key: string): void
  setSaleType(saleType: SaleType): void
  setCustomer(customer: SuspendedSale['customer']): void
  setSaleDiscount(discount: number): void
  setOrderNote(text: string): void
  loadSuspendedSale(sale: SuspendedSale): void
  clearCart(): void
  setLastCompletedSaleId(saleId: string | null): void
  totals(): CartTotals
  toCartInput(): CartLineInput[]
}

const customerFields = (customer: SuspendedSale['customer']) => ({
  customerId: customer?.id ?? null,
  customerName: customer?.name ?? null,
})

const EMPTY_CART: Cart = {
  lines: [],
  selectedLineId: null,
  saleType: 'cash',
  ...customerFields(null),
  saleDiscount: 0,
  orderNote: '',
  activeSaleId: null,
  newCustomer: null,
  isUnanswered: false,
}

/** The counter's cart, shared by the store's and the café's register. It outlives a screen, not a reload. */
export const registerStore = createStore<RegisterState>()((set, get) => {
  const changeLine = (key: string, change: Partial<RegisterCartLine>) =>
    set(({ lines }) => ({ lines: lines.map(line => (line.key === key ? { ...line, ...change } : line)) }))
  return {
    ...EMPTY_CART,
    lastCompletedSaleId: null,

    addProduct: product =>
      set(({ lines }) => {
        const line = lineAfterAdding(product, lines)
        return { lines: withLine(lines, line), selectedLineId: line.key }
      }),
    setQuantity: (key, quantity) => changeLine(key, { quantity: Math.max(1, quantity) }),
    setManualAddition: (key, text) => changeLine(key, { manualAddition: text.trim() }),
    setLineTax: (key, taxCategory, code) =>
      changeLine(key, { taxCategory, taxExemptionCode: normaliseExemptionCode(taxCategory, code) }),
    setLineDiscount: (key, discount) => changeLine(key, { discount: Math.max(0, discount) }),
    removeLine: key =>
      set(cart => {
        const lines = cart.lines.filter(line => line.key !== key)
        // the next customer's goods would be taken for changes to this sale
        if (cart.isUnanswered && lines.length === 0) return cart
        return {
          lines,
          selectedLineId: cart.selectedLineId === key ? null : cart.selectedLineId,
          orderNote: lines.length > 0 ? cart.orderNote : '',
        }
      }),
    selectLine: selectedLineId => set({ selectedLineId }),
    setSaleType: saleType => set({ saleType, ...(saleType === 'cash' && customerFields(null)) }),
    setCustomer: customer => set(customerFields(customer)),
    setSaleDiscount: discount => set({ saleDiscount: Math.max(0, discount) }),
    setOrderNote: orderNote => set({ orderNote }),
    loadSuspendedSale: sale => {
      forgetUnanswered(SALE)
      set({
        ...EMPTY_CART,
        lines: resumedLines(sale),
        saleType: sale.saleType,
        ...customerFields(sale.customer),
        saleDiscount: resumedSaleDiscount(sale),
        orderNote: getRestaurantCashierNote(sale.notes),
        activeSaleId: sale.id,
        lastCompletedSaleId: null,
      })
    },
    clearCart: () => {
      forgetUnanswered(SALE)
      set(EMPTY_CART)
    },
    setLastCompletedSaleId: lastCompletedSaleId => set({ lastCompletedSaleId }),
    totals: () => totalsOf(get().lines, get().saleDiscount),
    toCartInput: () => get().lines.map(cartInputOf),
  }
})
