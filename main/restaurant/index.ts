export { restaurantHandlers } from './handlers.ts'
export { kitchenOrderAdapter } from './kitchen-adapter.ts'
export { OPEN_ORDERS, OPEN_STATUSES, ORDER_TRANSITIONS } from './order-status.ts'
export { createRestaurantServices, type RestaurantOptions } from './services.ts'
