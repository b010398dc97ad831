export { assistantHandlers } from './handlers.ts'
export { createAssistantServices } from './services.ts'
