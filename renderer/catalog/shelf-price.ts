import { LARGEST_AMOUNT } from '#common/decimal.ts'
import { grossFromNet, netFromGross } from '#common/vat.ts'
import { formatDecimalInputTrimmed } from '#renderer/ui/decimal-text.ts'

/** The price that a form opened with. */
export interface InitialPrice {
  /** Before VAT, as the field shows it. */
  readonly netText: string
  /** The shelf price that it was worked out from. */
  readonly gross: number
  readonly rateBps: number
}

export const initialPriceOf = (gross: number, rateBps: number): InitialPrice => ({
  netText: formatDecimalInputTrimmed(netFromGross(gross, rateBps)),
  gross,
  rateBps,
})

/** Adds VAT to a net price; undefined above `LARGEST_AMOUNT`. */
function shelfPriceOf(net: number, rateBps: number): number | undefined {
  if (net > LARGEST_AMOUNT) return undefined // too large for the exact VAT arithmetic
  const gross = grossFromNet(net, rateBps)
  return gross > LARGEST_AMOUNT ? undefined : gross
}

interface EnteredPrice {
  readonly netText: string
  readonly net: number
  readonly rateBps: number
  readonly initial?: InitialPrice
}

/** Gross → net → gross can round to another price, so an unedited price keeps its stored gross. */
export const shelfPriceToSave = ({ netText, net, rateBps, initial }: EnteredPrice): number | undefined =>
  initial?.netText === netText && initial.rateBps === rateBps ? initial.gross : shelfPriceOf(net, rateBps)
