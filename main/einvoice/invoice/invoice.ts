// Amounts are decimal numbers in the document's currency (riyals, not halalas); percentages run from 0 to 100.

/** Tax invoice, credit note, debit note. */
export type InvoiceTypeCode = '388' | '381' | '383'

/** "01" (standard) or "02" (simplified), then five flags: "0100000", "0200000". */
type InvoiceSubType = string

/** Standard rate, zero rated, exempt, out of scope. */
export type VATCategory = 'S' | 'Z' | 'E' | 'O'

export interface PartyAddress {
  readonly street: string
  readonly additionalStreet?: string
  readonly buildingNumber: string
  readonly plotIdentification?: string
  /** The district. */
  readonly citySubdivision?: string
  readonly city: string
  readonly postalCode: string
  /** The region. */
  readonly countrySubentity?: string
  readonly country: string
}

export interface PartyIdentification {
  readonly schemeId: 'CRN' | 'MOM' | 'MLS' | '700' | 'SAG' | 'NAT' | 'GCC' | 'IQA' | 'PAS' | 'TIN' | 'OTH'
  readonly value: string
}

export interface InvoiceParty {
  readonly registrationName: string
  readonly vatNumber?: string
  readonly identification?: PartyIdentification
  readonly address: PartyAddress
}

export interface InvoiceLine {
  readonly id: string
  readonly name: string
  readonly quantity: number
  readonly unitCode: string
  /** Without VAT. */
  readonly unitPrice: number
  /** Without VAT, after the discount. */
  readonly lineTotal: number
  readonly vatCategory: VATCategory
  readonly vatPercent: number
  readonly vatAmount: number
  readonly discount?: number
  readonly discountReason?: string
}

/** A discount on the whole document. */
export interface DocumentAllowance {
  readonly amount: number
  readonly reason: string
  readonly vatCategory: VATCategory
  readonly vatPercent: number
}

export interface TaxSubtotal {
  readonly taxableAmount: number
  readonly taxAmount: number
  readonly taxCategory: VATCategory
  readonly taxPercent: number
  readonly exemptionReasonCode?: string
  readonly exemptionReason?: string
}

export interface Invoice {
  readonly id: string
  readonly uuid: string
  /** YYYY-MM-DD, in Saudi time. */
  readonly issueDate: string
  /** HH:mm:ss, in Saudi time. */
  readonly issueTime: string
  readonly invoiceTypeCode: InvoiceTypeCode
  readonly invoiceSubType: InvoiceSubType
  readonly documentCurrency: string
  readonly taxCurrency: string
  /** Accepted, but neither tested nor written. */
  readonly taxExchangeRate?: number
  /** The invoice that a note corrects. */
  readonly billingReference?: { readonly invoiceId: string }
  readonly creditDebitReason?: string
  /** ICV: the invoice's place in the chain of its device. */
  readonly invoiceCounterValue: number
  /** PIH: the hash of the invoice before it in that chain. */
  readonly previousInvoiceHash: string
  readonly seller: InvoiceParty
  readonly buyer?: InvoiceParty
  readonly actualDeliveryDate?: string
  readonly latestDeliveryDate?: string
  readonly paymentMeansCode: string
  readonly allowances?: readonly DocumentAllowance[]
  readonly lineExtensionAmount: number
  readonly taxExclusiveAmount: number
  readonly taxInclusiveAmount: number
  readonly allowanceTotalAmount?: number
  readonly prepaidAmount?: number
  readonly payableRoundingAmount?: number
  readonly payableAmount: number
  readonly taxTotal: number
  readonly taxTotalInSAR?: number
  readonly taxSubtotals: readonly TaxSubtotal[]
  readonly lines: readonly InvoiceLine[]
  readonly note?: string
}

/** An invoice whose counter and previous hash the client may fill in. */
export type InvoiceDraft = Omit<Invoice, ChainField> & Partial<Pick<Invoice, ChainField>>
type ChainField = 'invoiceCounterValue' | 'previousInvoiceHash'

/** A standard invoice is cleared by the gateway; a simplified one is reported to it. */
export const isStandardSubType = (subType: InvoiceSubType | undefined): boolean =>
  subType?.startsWith('01') ?? false

export const isCreditOrDebitNote = (code: InvoiceTypeCode): boolean => code === '381' || code === '383'

export const isZeroRateCategory = (category: VATCategory): boolean =>
  category === 'Z' || category === 'E' || category === 'O'
