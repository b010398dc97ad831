import { join } from 'node:path'
import type { BusinessTrack } from '#contract/business-track.ts'

/**
 * Where a business keeps its connection, its platform account and its sites. A device without a business yet has them
 * in the data folder itself.
 */
export const orderingFolder = (userDataFolder: string, track: BusinessTrack | undefined): string =>
  track ? join(userDataFolder, track) : userDataFolder
