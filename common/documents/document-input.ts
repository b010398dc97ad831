import type { Direction } from '../label.ts'

/** What every sales document is built from. Amounts are in riyals; an empty text counts as absent. */
export interface DocumentInput {
  readonly company: DocumentCompany
  readonly format: 'thermal' | 'a4'
  readonly paperWidthMm: number
  /** English when absent. */
  readonly direction?: Direction
  /** Retail only. */
  readonly returnPolicy?: string | null
  readonly sale: DocumentSale
}

export interface DocumentCompany {
  readonly name: string
  readonly legalName?: string | null
  readonly address?: string | null
  readonly phone?: string | null
  /** Printed as the VAT number when there is none. */
  readonly taxId?: string | null
  readonly vatNumber?: string | null
  readonly crNumber?: string | null
  readonly postalCode?: string | null
  readonly footerText?: string | null
  readonly logoMimeType?: string | null
  /** Base64. */
  readonly logoData?: string | null
}

export interface DocumentSale {
  readonly invoiceNumber?: string | null
  /** ISO-8601; without it the document carries the time of building. */
  readonly completedAt?: string | null
  readonly cashierName?: string | null
  readonly customerName?: string | null
  readonly customerVatNumber?: string | null
  readonly customerCrNumber?: string | null
  readonly customerAddress?: string | null
  readonly customerPhone?: string | null
  readonly branchName?: string | null
  readonly paymentMethod?: string | null
  readonly invoiceKind: 'standard' | 'simplified'
  readonly docKind: 'sale' | 'return' | 'debit'
  /** Of the invoice that a credit or debit note corrects. */
  readonly originalInvoiceNumber?: string | null
  readonly noteReason?: string | null
  readonly qrDataUrl?: string | null
  /** The code is a signed e-invoice's, which is so dense that a roll must print it larger. */
  readonly isQrSigned?: boolean
  /** The tax authority has yet to clear this standard invoice. */
  readonly clearancePending?: boolean
  readonly subtotal: number
  readonly discount: number
  readonly taxableAmount: number
  readonly tax: number
  /** Such as "Tax 15%", in the paper's language; absent when the lines have several rates. */
  readonly taxRateLabel?: string | null
  readonly total: number
  /** What was received or, by a return, handed back. */
  readonly amountPaid?: number | null
  /** What is added to the customer's debt or, by a return, taken off it. */
  readonly onAccount?: number
  readonly change?: number | null
  /** The e-invoice's; retail only. */
  readonly uuid?: string | null
  /** Café only, like the order type. */
  readonly tableNumber?: string | null
  readonly orderType?: 'dine-in' | 'takeaway' | 'delivery' | null
  readonly lines: readonly DocumentLine[]
}

export interface DocumentLine {
  readonly productName: string
  readonly quantity: number
  readonly unitPrice: number
  readonly discount: number
  readonly lineTotal: number
  readonly modifiers: readonly { readonly name: string; readonly quantity: number }[]
  // the rest is retail only
  readonly productSku?: string | null
  readonly taxRateBps?: number
  readonly brandName?: string | null
  readonly barcode?: string | null
}
