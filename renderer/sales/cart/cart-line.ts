import { toBasisPoints } from '#common/decimal.ts'
import { normaliseExemptionCode, type VatCategory } from '#common/vat-exemptions.ts'

/** Name and price are for display: the service prices options from the catalog. */
export interface ChosenOption {
  readonly optionId: string
  readonly name: string
  readonly quantity: number
  readonly unitPrice: number
}

/** Money is in riyals. */
export interface RegisterCartLine {
  readonly key: string
  readonly productId: string
  readonly sku: string
  readonly name: string
  readonly quantity: number
  /** With VAT, without the options. */
  readonly unitPrice: number
  /** Off the whole line. */
  readonly discount: number
  readonly taxRateBps: number
  readonly taxCategory: VatCategory
  readonly taxExemptionCode: string | null
  /** What the line started with: only a change from it is sent to the service. */
  readonly defaultTaxCategory: VatCategory
  readonly defaultTaxExemptionCode: string | null
  readonly modifiers: readonly ChosenOption[]
  /** The cashier's free add-on; empty for none. */
  readonly manualAddition: string
  /** Of the ticket's line that this one continues. */
  readonly ticketLineId?: string
}

/** A product as a register adds it, under the name that its line shall show. */
export interface CartProduct {
  readonly id: string
  readonly sku: string
  readonly name: string
  readonly sellingPrice: number
  /** In percent. */
  readonly taxRate: number
  readonly taxCategory?: VatCategory
  readonly taxExemptionCode?: string | null
  readonly modifiers?: readonly ChosenOption[]
}

/** The same for a product with the same options, in whatever order they were chosen. */
export function cartLineKey(productId: string, options: readonly ChosenOption[]): string {
  if (options.length === 0) return productId
  const signature = options.map(({ optionId, quantity }) => `${optionId}:${quantity}`).sort()
  return `${productId}#${signature.join('|')}`
}

export function availableLineKey(baseKey: string, lines: readonly RegisterCartLine[]): string {
  const taken = new Set(lines.map(({ key }) => key))
  let key = baseKey
  for (let count = 1; taken.has(key); count++) key = `${baseKey}#${count}`
  return key
}

/** The line that holds one more unit of the product: an equal line of the cart, or a new one. */
export function lineAfterAdding(product: CartProduct, lines: readonly RegisterCartLine[]): RegisterCartLine {
  const { modifiers = [], taxCategory = 'S' } = product
  const baseKey = cartLineKey(product.id, modifiers)
  const price = { unitPrice: product.sellingPrice, taxRateBps: toBasisPoints(product.taxRate) }
  const equal = lines.find(
    line => !line.manualAddition && cartLineKey(line.productId, line.modifiers) === baseKey,
  )
  if (equal) return { ...equal, ...price, quantity: equal.quantity + 1 }

  const taxExemptionCode = normaliseExemptionCode(taxCategory, product.taxExemptionCode)
  return {
    key: availableLineKey(baseKey, lines),
    productId: product.id,
    sku: product.sku,
    name: product.name,
    quantity: 1,
    discount: 0,
    ...price,
    taxCategory,
    taxExemptionCode,
    defaultTaxCategory: taxCategory,
    defaultTaxExemptionCode: taxExemptionCode,
    modifiers,
    manualAddition: '',
  }
}

/** Replaces the line of the same key, or appends it. The other lines keep their identity. */
export function withLine(lines: readonly RegisterCartLine[], line: RegisterCartLine): RegisterCartLine[] {
  const index = lines.findIndex(({ key }) => key === line.key)
  return index < 0 ? [...lines, line] : lines.with(index, line)
}
