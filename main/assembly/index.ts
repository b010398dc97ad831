export { createShopServices, type ShopServices, shopHandlers } from './shop-services.ts'
