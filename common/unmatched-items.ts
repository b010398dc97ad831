/** The SKU under which items of an online order are sold that the shop's catalog doesn't know. They have no cost. */
export const UNMATCHED_ITEMS_SKU = 'ONLINE-MISC-ITEMS'
