/**
 * What a paired phone can read. Its application relies on these records: money is in halalas, times are ISO texts, and
 * an optional field without a value is left out.
 */
export interface ShopViews {
  branches(): Promise<readonly PosSyncBranch[]>
  /**
   * The branch id comes back in the result. For live data it doesn't narrow the figures: "any"
   * gives the whole store's.
   */
  overview(branchId: string): Promise<PosSyncOverview>
  /**
   * The ranges are "today", which starts at local midnight, and "week" and "month", which reach
   * back exactly seven and thirty days from the moment of the call.
   */
  sales(branchId: string, range: string): Promise<readonly PosSyncSale[]>
  /** Null for an id that doesn't exist, here and below. */
  sale(id: string): Promise<PosSyncSale | null>
  /**
   * Both conditions must hold. The search looks in the name, the SKU and the barcodes, and a
   * filter that isn't known works like "all".
   */
  products(filter: string, search: string): Promise<readonly PosSyncProduct[]>
  product(id: string): Promise<PosSyncProduct | null>
  alerts(): Promise<readonly PosSyncAlert[]>
  customers(): Promise<readonly PosSyncCustomer[]>
  customer(id: string): Promise<PosSyncCustomerAccount | null>
  report(branchId: string, range: string): Promise<PosSyncReport>
  zatca(): Promise<PosSyncZatcaState>
}

export interface PosSyncBranch {
  readonly id: string
  readonly name: string
  readonly code: string
  readonly templateLayout: 'retail' | 'cafe'
  readonly isCurrent: boolean
}

/**
 * Returns are kept apart from sales: net is sales less returns, such as 8280 − 1150 = 7130. The
 * average divides that net by the number of transactions, returns included: 7130 / 5 = 1426.
 */
export interface PosSyncOverview {
  readonly branchId: string
  readonly businessMode: 'restaurant' | 'retail'
  readonly todaySalesCents: number
  readonly todayNetCents: number
  readonly todayProfitCents: number
  readonly todayTransactions: number
  readonly avgInvoiceCents: number
  /**
   * What was kept in this way of payment, after refunds and without the change that was given
   * back. A sale of 34.50 paid with a note of 50.00, less a cash refund of 11.50, counts as 2300.
   */
  readonly cashSalesCents: number
  readonly cardSalesCents: number
  readonly creditSalesCents: number
  readonly returnsCents: number
  /**
   * Seven days, the oldest first and today last. A day without sales is there too, with zeros.
   */
  readonly trend7d: readonly PosSyncTrendPoint[]
  readonly lowStockCount: number
  readonly outOfStockCount: number
  readonly expiringCount: number
  readonly receivablesCents: number
  readonly receivablesCustomers: number
  readonly zatcaPending: number
  readonly zatcaRejected: number
  readonly topProducts: readonly PosSyncTopProduct[]
  readonly recentSales: readonly PosSyncSale[]
  readonly cashVarianceCents: number
  readonly shiftOpen: boolean
  /**
   * Left out unless the branch has the café layout.
   */
  readonly restaurant?: PosSyncRestaurant
}

export interface PosSyncTrendPoint {
  /** YYYY-MM-DD */
  readonly date: string
  /** MM-DD */
  readonly label: string
  readonly netSalesCents: number
  readonly orders: number
}

export interface PosSyncTopProduct {
  readonly id: string
  readonly name: string
  /**
   * Less what came back: 3 + 2 sold and 1 returned are 4.
   */
  readonly qty: number
  readonly revenueCents: number
}

export interface PosSyncRestaurant {
  readonly openTables: number
  readonly occupiedTables: number
  readonly pendingOrders: number
  readonly preparingOrders: number
  readonly readyOrders: number
  readonly completedToday: number
  readonly avgOrderCents: number
  readonly tables: readonly PosSyncTable[]
}

export interface PosSyncTable {
  readonly id: string
  readonly code: string
  readonly areaName: string
  readonly seats: number
  /**
   * False goes together with a missing orderStatus and orderLabel, since toTable derives the three
   * from the same open order.
   */
  readonly occupied: boolean
  readonly orderStatus?: string
  readonly orderLabel?: string
}

/**
 * A return or a debit note is such a record too, told apart by its kind. The total of a return is
 * positive as well, so whoever adds up records must look at the kind first.
 */
export interface PosSyncSale {
  readonly id: string
  readonly invoiceNumber: string
  readonly kind: string
  readonly status: string
  readonly branchId: string
  readonly cashierName: string
  readonly customerId?: string
  readonly customerName?: string
  /**
   * Includes the tax, as the prices do: two teas at 11.50 have a subtotal of 2300, of which
   * taxCents is 300.
   */
  readonly subtotalCents: number
  readonly discountCents: number
  readonly taxCents: number
  readonly totalCents: number
  readonly lines: readonly PosSyncSaleLine[]
  /**
   * The amount that was handed over, which can exceed the total: 5000 for a sale of 3450.
   */
  readonly payments: readonly { readonly method: string; readonly amountCents: number }[]
  readonly zatcaStatus: string
  readonly completedAt: string
}

export interface PosSyncSaleLine {
  readonly productId: string
  readonly productName: string
  readonly quantity: number
  readonly unitPriceCents: number
  readonly discountCents: number
  readonly taxCents: number
  readonly lineTotalCents: number
}

export interface PosSyncProduct {
  readonly id: string
  readonly sku: string
  readonly name: string
  readonly barcode?: string
  readonly nameAr?: string
  readonly categoryId?: string
  readonly categoryName?: string
  readonly purchasePriceCents: number
  readonly sellingPriceCents: number
  /**
   * In hundredths of a percent: 1500 is 15 %.
   */
  readonly taxRateBps: number
  readonly quantityOnHand: number
  readonly minStock: number
  readonly trackExpiry: boolean
  readonly nearestExpiry?: string
  /**
   * A damaged batch counts in damagedQty instead. Both quantities are still part of
   * quantityOnHand: batches of 2, 4 damaged and 8 expired give 14 on hand.
   */
  readonly expiredQty: number
  readonly damagedQty: number
  /**
   * At the purchase price: 12 pieces at 400 are 4800.
   */
  readonly stockValueCents: number
  readonly sales7dQty: number
  readonly sales7dRevenueCents: number
  readonly isActive: boolean
}

export interface PosSyncAlert {
  /**
   * Made from the kind of alert and the product or batch, so the same condition has the same id at
   * the next read.
   */
  readonly id: string
  readonly severity: 'critical' | 'warning'
  readonly kind: string
  readonly title: string
  readonly titleAr: string
  readonly description: string
  readonly descriptionAr: string
  /**
   * The moment at which the alerts were read, not when the condition arose.
   */
  readonly createdAt: string
  readonly entityType: 'product' | 'zatca'
  /**
   * Left out for the e-invoices, whose alert stands for the whole queue.
   */
  readonly entityId?: string
}

export interface PosSyncCustomer {
  readonly id: string
  readonly name: string
  readonly phone?: string
  /**
   * What the customer owes, so a payment lowers it: 2300 on account less 500 paid are 1800.
   */
  readonly balanceCents: number
  readonly creditLimitCents: number
  readonly lastTransactionAt: string
  readonly salesCount: number
  readonly totalPurchasesCents: number
}

export interface PosSyncCustomerAccount {
  readonly customer: PosSyncCustomer
  readonly statement: readonly PosSyncStatementEntry[]
}

export interface PosSyncStatementEntry {
  readonly id: string
  readonly date: string
  readonly kind: 'payment' | 'sale'
  readonly reference: string
  readonly amountCents: number
  /**
   * The running balance once this entry is counted. Entries of the same moment count the sale
   * before the payment.
   */
  readonly balanceAfterCents: number
}

export interface PosSyncReport {
  readonly range: string
  readonly salesCents: number
  readonly netCents: number
  readonly profitCents: number
  readonly transactions: number
  readonly avgInvoiceCents: number
  readonly topProducts: readonly PosSyncTopProduct[]
  readonly slowProducts: readonly (Omit<PosSyncTopProduct, 'revenueCents'> & { readonly onHand: number })[]
  readonly cashSalesCents: number
  readonly cardSalesCents: number
  readonly creditSalesCents: number
  readonly receivablesCents: number
  readonly inventoryValueCents: number
}

export interface PosSyncZatcaState {
  /**
   * Reads "not_configured" as long as no configuration is stored.
   */
  readonly environment: string
  readonly isEnabled: boolean
  readonly deviceName?: string
  readonly egsSerial?: string
  readonly complianceOk: boolean
  readonly productionOk: boolean
  readonly accepted: number
  /**
   * Submitted ones are included, but only those of active devices.
   */
  readonly pending: number
  readonly rejected: number
  readonly failed: number
  readonly recentErrors: readonly {
    readonly invoiceNumber: string
    readonly error: string
    readonly at: string
  }[]
}
