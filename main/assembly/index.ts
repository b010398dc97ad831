export { createShopServices, shopHandlers } from './shop-services.ts'
