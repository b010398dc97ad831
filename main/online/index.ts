export { findEarlierConnection } from './connection/earlier-connection.ts'
export { ticketLink } from './delivery/ticket-link.ts'
export { onlineHandlers } from './handlers.ts'
export { createOnlineServices, type OnlineOptions } from './services.ts'
