import { ONLINE_FEES_SKU } from './online-fees.ts'
import { UNMATCHED_ITEMS_SKU } from './unmatched-items.ts'

/** The SKUs of products that only online orders are sold with. No list offers them, and disabling them stops no sale. */
export const ONLINE_ONLY_SKUS: readonly string[] = [UNMATCHED_ITEMS_SKU, ONLINE_FEES_SKU]
