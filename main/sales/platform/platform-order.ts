/** An order of the ordering platform, as online ordering hands it over to be sold. */
export interface PlatformOrderSaleInput {
  readonly onlineOrderId: string
  readonly orderNumber: number | null
  readonly kind: 'dine-in' | 'drive-thru'
  readonly tableName: string | null
  readonly items: readonly PlatformOrderItem[]
  /** What the customer owes, VAT included. */
  readonly totalCents: number
  /** Absent: "card". */
  readonly paymentMethod?: 'cash' | 'card'
}

export interface PlatformOrderItem {
  /** Absent or null: the product is found by its name. */
  readonly productId?: string | null
  readonly productName: string
  readonly quantity: number
  /** What the customer pays for the whole line, VAT included. */
  readonly lineTotalCents: number
  readonly manualAddition?: string
}

export interface PlatformSale {
  readonly saleId: string
  /** False when the order had its completed sale already. */
  readonly created: boolean
}
