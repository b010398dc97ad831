import { dirname } from 'node:path'
import { type BusinessTrack, otherTrack } from '#contract/business-track.ts'
import { findEarlierConnection } from '#main/online/index.ts'
import { recordDiagnostic } from '#main/runtime/index.ts'
import { askDatabase } from './ask-database.ts'
import { trackDatabaseFilePath } from './track-state.ts'

/**
 * Both businesses once shared one connection to the ordering platform. It goes to the one that holds more of its orders,
 * else to the one that is open.
 */
export function assignEarlierConnection(deviceDatabase: string, open: BusinessTrack): void {
  const connection = findEarlierConnection(dirname(deviceDatabase))
  if (!connection) return
  const ordersOf = (track: BusinessTrack) => {
    const file = trackDatabaseFilePath(deviceDatabase, track)
    return connection.counts.reduce((sum, count) => sum + (askDatabase(file, count) ?? 0), 0)
  }
  const other = otherTrack(open)
  const owner = ordersOf(other) > ordersOf(open) ? other : open
  connection.giveTo(owner)
  recordDiagnostic('info', 'online-orders', `The connection now belongs to the ${owner} business`)
}
