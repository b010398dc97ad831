export { onlineHandlers } from './handlers.ts'
export { createOnlineServices, type OnlineOptions } from './services.ts'
