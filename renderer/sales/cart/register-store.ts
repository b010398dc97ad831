import { createStore } from 'zustand/vanilla'
import type { CartTotals } from '#common/cart-totals.ts'
import { normaliseExemptionCode, type VatCategory } from '#common/vat-exemptions.ts'
import type { OrderType } from '#contract/restaurant.ts'
import { getRestaurantCashierNote } from '#contract/sale-notes.ts'
import type { SaleType } from '#contract/sale-record.ts'
import type { CartLineInput, CompleteSaleInput } from '#contract/sales.ts'
import type { Label } from '#renderer/ui/language.ts'
import { forgetUnanswered, guardUnanswered } from '#renderer/ui/send-once.ts'
import type { Buyer } from '../customers/buyer.ts'
import { addedLines } from './added-lines.ts'
import { type CartProduct, lineAfterAdding, type RegisterCartLine, withLine } from './cart-line.ts'
import { cartInputOf, totalsOf } from './cart-pricing.ts'
import { resumedLines, resumedSaleDiscount, type SuspendedSale } from './resumed-sale.ts'

/** What the request key of the cart's sale is about. */
export const SALE = 'sale'
/** The same for the customer that is made of its business buyer. */
export const BUYER = 'buyer of the sale'

interface Cart {
  readonly lines: readonly RegisterCartLine[]
  /** The key of the line that the quantity keys act on. */
  readonly selectedLineId: string | null
  readonly saleType: SaleType
  readonly customerId: string | null
  readonly customerName: string | null
  readonly saleDiscount: number
  /** Of a sale to a business, which gets a standard tax invoice. */
  readonly buyer: Buyer | undefined
  /** The café's. Type and table stay for the next order. */
  readonly orderType: OrderType
  readonly tableId: string
  /** As the table was called when it was chosen. */
  readonly tableCode: string
  /** The café's note, for staff only. */
  readonly orderNote: string
  /** The suspended sale that this cart resumes. */
  readonly activeSaleId: string | null
  /** Whose order that is, as the list of orders calls it. It stays with what is left of the cart. */
  readonly orderLabel: string | null
  readonly orderedLines: readonly RegisterCartLine[]
  /** Why that can no longer be sold. */
  readonly ticketEnd: Label | null
  /** Made for this cart's business buyer, so that a second try of the sale makes no second one. */
  readonly newCustomer: { readonly id?: string; readonly entries: string } | null
  readonly unanswered: UnansweredSale | null
  /** The cashier has tried to delete a last line that has to stay. */
  readonly keepsLastLine: boolean
}

/** The order whose ticket is opened. */
export interface OpenedOrder {
  readonly label: string
  readonly orderType: OrderType
  readonly tableId: string | null
  readonly tableCode: string | null
}

/** The cart's sale as it was last sent. It has no answer, and may have been recorded. */
interface UnansweredSale {
  readonly request: CompleteSaleInput
  /** What it was made of. */
  readonly cart: Cart
}

export interface RegisterState extends Cart {
  /** The cart's sale is on its way to the service. */
  readonly isSending: boolean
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
  loadSuspendedSale(sale: SuspendedSale, order?: OpenedOrder): void
  /** Leaves the ticket, and keeps what was added to it as a cart of its own. */
  keepAddedLines(): void
  clearCart(): void
  setLastCompletedSaleId(saleId: string | null): void
  totals(): CartTotals
  toCartInput(): CartLineInput[]
}

const customerFields = (customer: SuspendedSale['customer']) => ({
  customerId: customer?.id ?? null,
  customerName: customer?.name ?? null,
})

/** The café's, until one is made. */
export const FIRST_CHOICE = { orderType: 'dine-in', tableId: '', tableCode: '' } as const

const EMPTY_CART: Cart = {
  lines: [],
  selectedLineId: null,
  saleType: 'cash',
  ...customerFields(null),
  saleDiscount: 0,
  buyer: undefined,
  ...FIRST_CHOICE,
  orderNote: '',
  activeSaleId: null,
  orderLabel: null,
  orderedLines: [],
  ticketEnd: null,
  newCustomer: null,
  unanswered: null,
  keepsLastLine: false,
}

/** What makes it another sale than the one that was sent. */
const CONTENT = [
  'lines',
  'saleType',
  'customerId',
  'saleDiscount',
  'buyer',
  'orderType',
  'tableId',
  'orderNote',
] as const satisfies (keyof Cart)[]

/** The unanswered sale, as long as the cart is still what was sent. */
export function sentSaleOf(cart: Cart): CompleteSaleInput | undefined {
  const { unanswered } = cart
  return CONTENT.every(part => cart[part] === unanswered?.cart[part]) ? unanswered?.request : undefined
}

function forgetKeys(): void {
  forgetUnanswered(SALE)
  forgetUnanswered(BUYER)
}

// whatever page is open, the cart is still there
guardUnanswered(SALE)
guardUnanswered(BUYER)

/** The counter's cart, shared by the store's and the café's register. It outlives a screen, not a reload. */
export const registerStore = createStore<RegisterState>()((set, get) => {
  const changeLine = (key: string, change: Partial<RegisterCartLine>) =>
    set(({ lines }) => ({ lines: lines.map(line => (line.key === key ? { ...line, ...change } : line)) }))
  /** The only way in which the cart stops being the ticket that it was. */
  const startTicket = (next: Cart) => {
    forgetKeys()
    set(next)
  }
  return {
    ...EMPTY_CART,
    isSending: false,
    lastCompletedSaleId: null,

    addProduct: product =>
      set(({ lines }) => {
        const line = lineAfterAdding(product, lines)
        return { lines: withLine(lines, line), selectedLineId: line.key, keepsLastLine: false }
      }),
    setQuantity: (key, quantity) => changeLine(key, { quantity: Math.max(1, quantity) }),
    setManualAddition: (key, text) => changeLine(key, { manualAddition: text.trim() }),
    setLineTax: (key, taxCategory, code) =>
      changeLine(key, { taxCategory, taxExemptionCode: normaliseExemptionCode(taxCategory, code) }),
    setLineDiscount: (key, discount) => changeLine(key, { discount: Math.max(0, discount) }),
    removeLine: key => {
      const { lines, selectedLineId, unanswered, activeSaleId, clearCart } = get()
      const left = lines.filter(line => line.key !== key)
      if (left.length === lines.length) return
      if (left.length > 0)
        set({ lines: left, selectedLineId: selectedLineId === key ? null : selectedLineId })
      // the next customer's goods would be taken for changes to this sale, or complete the order
      else if (unanswered || activeSaleId) set({ keepsLastLine: true })
      else clearCart()
    },
    selectLine: selectedLineId => set({ selectedLineId }),
    setSaleType: saleType => set({ saleType, ...(saleType === 'cash' && customerFields(null)) }),
    setCustomer: customer => set(customerFields(customer)),
    setSaleDiscount: discount => set({ saleDiscount: Math.max(0, discount) }),
    setOrderNote: orderNote => set({ orderNote }),
    loadSuspendedSale: (sale, order) => {
      const lines = resumedLines(sale)
      startTicket({
        ...EMPTY_CART,
        ...(order && {
          orderLabel: order.label,
          orderType: order.orderType,
          tableId: order.tableId ?? '',
          tableCode: order.tableCode ?? '',
        }),
        lines,
        orderedLines: lines,
        saleType: sale.saleType,
        ...customerFields(sale.customer),
        saleDiscount: resumedSaleDiscount(sale),
        orderNote: getRestaurantCashierNote(sale.notes),
        activeSaleId: sale.id,
      })
      set({ lastCompletedSaleId: null })
    },
    keepAddedLines: () => {
      const cart = get()
      startTicket({
        ...EMPTY_CART,
        lines: addedLines(cart),
        saleType: cart.saleType,
        customerId: cart.customerId,
        customerName: cart.customerName,
        buyer: cart.buyer,
        orderType: cart.orderType,
        tableId: cart.tableId,
        tableCode: cart.tableCode,
        orderLabel: cart.orderLabel,
      })
    },
    clearCart: () => {
      const { orderType, tableId, tableCode, orderLabel } = get()
      // those of an online order are its customer's
      startTicket(orderLabel === null ? { ...EMPTY_CART, orderType, tableId, tableCode } : EMPTY_CART)
    },
    setLastCompletedSaleId: lastCompletedSaleId => set({ lastCompletedSaleId }),
    totals: () => totalsOf(get().lines, get().saleDiscount),
    toCartInput: () => get().lines.map(cartInputOf),
  }
})
