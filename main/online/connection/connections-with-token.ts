import { join } from 'node:path'
import { businessTrackSchema } from '#contract/business-track.ts'
import { orderingFolder } from './business-folder.ts'
import { STORE_FILE } from './online-orders-store.ts'
import { readStoredSettings } from './stored-settings.ts'

/** The files of the device's connections that hold an encrypted token. */
export const connectionsWithToken = (userDataFolder: string): string[] =>
  [undefined, ...businessTrackSchema.options]
    .map(track => join(orderingFolder(userDataFolder, track), STORE_FILE))
    .filter(path => readStoredSettings(path).tokenCipher !== null)
