import { toCents } from '#common/decimal.ts'
import { grossFromNet, netFromGross } from '#common/vat.ts'

/**
 * Converts a price before VAT to the shelf price. Keeps the current shelf price if `net` is what an export wrote
 * for it: rounding doesn't always survive the round trip.
 */
export const shelfPriceFromImport = (net: number, rateBps: number, current: number | undefined): number =>
  current !== undefined && toCents(netFromGross(current, rateBps)) === toCents(net)
    ? current
    : grossFromNet(net, rateBps)
