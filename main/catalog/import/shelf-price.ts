import { toCents } from '#common/decimal.ts'
import { grossFromNet, netFromGross } from '#common/vat.ts'

/**
 * The shelf price of a price before VAT. The one that a product has stays where the file gives what was exported
 * of it: not every shelf price comes back from its price before VAT.
 */
export const shelfPriceFromImport = (net: number, rateBps: number, current: number | undefined): number =>
  current !== undefined && toCents(netFromGross(current, rateBps)) === toCents(net)
    ? current
    : grossFromNet(net, rateBps)
