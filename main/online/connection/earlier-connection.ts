import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { eq, inArray, sql } from 'drizzle-orm'
import type { BusinessTrack } from '#contract/business-track.ts'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { countRows, moveIntoPlace, type Reader } from '#main/runtime/index.ts'
import { ACCOUNT_FILE } from '../site/platform-account-file.ts'
import { SINGLE_SITE_FILE, SITES_FILE } from '../site/sites-file.ts'
import { onlineOrderInbox, onlineOrderSyncStates } from '../tables.ts'
import { orderingFolder } from './business-folder.ts'
import { STORE_FILE } from './online-orders-store.ts'
import { readStore } from './store-file.ts'

/** The connection comes last, so that a start decides the same again if the one before was interrupted. */
const FILES = [SITES_FILE, SINGLE_SITE_FILE, ACCOUNT_FILE, STORE_FILE]

/** A device's connection from before each of its businesses had one. */
interface EarlierConnection {
  /** How many of its orders a business's database holds: those that were polled, and those that were delivered. */
  readonly counts: readonly ((db: Reader) => number)[]
  giveTo(track: BusinessTrack): void
}

export function findEarlierConnection(userDataFolder: string): EarlierConnection | undefined {
  const files = FILES.filter(name => existsSync(join(userDataFolder, name)))
  if (files.length === 0) return undefined
  const { mappings, serverUrl } = readStore(join(userDataFolder, STORE_FILE))
  const polled = JSON.stringify(mappings.map(({ kitchenOrderId }) => kitchenOrderId))
  return {
    counts: [
      db =>
        countRows(
          db,
          restaurantOrders,
          sql`${restaurantOrders.id} IN (SELECT "value" FROM json_each(${polled}))`,
        ),
      db => {
        const { namespace } = onlineOrderSyncStates
        const isOfServer = eq(onlineOrderSyncStates.serverUrl, serverUrl ?? '')
        const namespaces = db.select({ namespace }).from(onlineOrderSyncStates).where(isOfServer)
        return countRows(db, onlineOrderInbox, inArray(onlineOrderInbox.namespace, namespaces))
      },
    ],
    giveTo(track) {
      for (const name of files) {
        const target = join(orderingFolder(userDataFolder, track), name)
        if (!existsSync(target)) moveIntoPlace(join(userDataFolder, name), target)
      }
    },
  }
}
