export { type DeviceKey, DeviceKeyFile, getKeyFilePath } from './device-key.ts'
export { watchDeviceKey } from './device-key-watch.ts'
export {
  decryptFallback,
  encryptFallback,
  protectText,
  type StateProtection,
  unprotectText,
} from './encrypted-state.ts'
export { getOrCreateFallbackKey } from './fallback-key.ts'
export { registerDevice } from './register-device.ts'
export { isWebChannelAllowed } from './web-channels.ts'
export { WebServer, type WebServerInputs } from './web-server.ts'
