export { onlineHandlers } from './handlers.ts'
export { createOnlineServices, type OnlineOptions, type OnlineServices } from './services.ts'
