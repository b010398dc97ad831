/** The SKU under which items of an online order are sold that the shop's catalog doesn't know. They have no cost. */
export const UNMATCHED_ITEMS_SKU = 'ONLINE-MISC-ITEMS'
/** What they are called together. Each line of a sale has the customer's own name for its dish. */
export const UNMATCHED_ITEMS_NAME = 'أصناف المنصة (غير مطابقة)'
