/** The SKU of what an online order costs beyond its dishes. It is no goods: nothing of it is made or in stock. */
export const ONLINE_FEES_SKU = 'ONLINE-FEES'
export const ONLINE_FEES_NAME = 'Delivery and service fees'
export const ONLINE_FEES_NAME_AR = 'رسوم التوصيل والخدمة'
