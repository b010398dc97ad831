export { updateStatusText, updatesHandlers } from './handlers.ts'
export { startUpdater } from './start-updater.ts'
export { resolveUpdateChannelConfig } from './update-channel.ts'
export type { UpdateController } from './update-controller.ts'
