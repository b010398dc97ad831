// Joins the channels of every group: the one table that both halves read.

import { accessChannels } from './access.ts'
import { accountingChannels } from './accounting.ts'
import { accountingAssetsChannels } from './accounting-assets.ts'
import { accountingBudgetsChannels } from './accounting-budgets.ts'
import { accountingEntriesChannels } from './accounting-entries.ts'
import { accountingPeriodsChannels } from './accounting-periods.ts'
import { assistantChannels } from './assistant.ts'
import { auditChannels } from './audit.ts'
import { backupChannels } from './backup.ts'
import { bankReconciliationChannels } from './bank-reconciliation.ts'
import { cashChannels } from './cash.ts'
import { catalogChannels } from './catalog.ts'
import type { ChannelEntry } from './channel.ts'
import { customersChannels } from './customers.ts'
import { damageChannels } from './damage.ts'
import { dashboardChannels } from './dashboard.ts'
import { inventoryChannels } from './inventory.ts'
import { missingSalesChannels } from './missing-sales.ts'
import { modifiersChannels } from './modifiers.ts'
import { moneyReportsChannels } from './money-reports.ts'
import { onlineChannels } from './online.ts'
import { printingChannels } from './printing.ts'
import { productImportChannels } from './product-import.ts'
import { productsChannels } from './products.ts'
import { purchaseDocumentsChannels } from './purchase-documents.ts'
import { purchasesChannels } from './purchases.ts'
import { recoveryChannels } from './recovery.ts'
import { remoteChannels } from './remote.ts'
import { reportsChannels } from './reports.ts'
import { restaurantChannels } from './restaurant.ts'
import { returnsChannels } from './returns.ts'
import { runtimeChannels } from './runtime.ts'
import { salesChannels } from './sales.ts'
import { settingsChannels } from './settings.ts'
import { shiftsChannels } from './shifts.ts'
import { stockReportsChannels } from './stock-reports.ts'
import { stocktakesChannels } from './stocktakes.ts'
import { supplierAccountsChannels } from './supplier-accounts.ts'
import { suppliersChannels } from './suppliers.ts'
import { tableExportChannels } from './table-export.ts'
import { zatcaChannels } from './zatca.ts'

/**
 * A group has to be spread here to exist for `rowOf`, `IPC_CHANNELS` and the types of the desktop
 * API. Spreading silently lets a later group replace an equal key of an earlier one; the test that
 * compares this table with the subject modules notices both a group left out and a key declared
 * twice.
 */
export const channels = {
  ...runtimeChannels,
  ...accessChannels,
  ...auditChannels,
  ...productsChannels,
  ...productImportChannels,
  ...catalogChannels,
  ...modifiersChannels,
  ...restaurantChannels,
  ...salesChannels,
  ...customersChannels,
  ...returnsChannels,
  ...printingChannels,
  ...inventoryChannels,
  ...stocktakesChannels,
  ...purchasesChannels,
  ...purchaseDocumentsChannels,
  ...suppliersChannels,
  ...supplierAccountsChannels,
  ...cashChannels,
  ...shiftsChannels,
  ...accountingChannels,
  ...accountingEntriesChannels,
  ...accountingPeriodsChannels,
  ...accountingAssetsChannels,
  ...accountingBudgetsChannels,
  ...bankReconciliationChannels,
  ...reportsChannels,
  ...stockReportsChannels,
  ...moneyReportsChannels,
  ...dashboardChannels,
  ...tableExportChannels,
  ...settingsChannels,
  ...backupChannels,
  ...damageChannels,
  ...recoveryChannels,
  ...missingSalesChannels,
  ...assistantChannels,
  ...onlineChannels,
  ...remoteChannels,
  ...zatcaChannels,
}

/**
 * Taken from the value, so each row keeps its literal `channel`, `api` and flags. Annotating the
 * table as a record of `ChannelEntry` would widen them to plain strings, and the derived types
 * could no longer tell one channel from another.
 */
type Channels = typeof channels
/**
 * Answers `never` for a key marked `outsideTable`, which makes the mapped type below leave that
 * key out. It has to follow the same condition as the `flatMap` that builds `IPC_CHANNELS`: the
 * cast there is not checked at run time, so a difference would promise a key that doesn't exist,
 * or hide one that does.
 */
type Named<Key extends keyof Channels> = Channels[Key] extends { outsideTable: true } ? never : Key

/** Maps each key to its channel string, except the channels marked `outsideTable`. */
export const IPC_CHANNELS = Object.fromEntries(
  Object.entries<ChannelEntry>(channels).flatMap(([key, entry]) =>
    entry.outsideTable ? [] : [[key, entry.channel]],
  ),
) as { readonly [Key in keyof Channels as Named<Key>]: Channels[Key]['channel'] }

/**
 * Indexed by channel string, not by table key: the row of `customersRecordPayment` is found under
 * `customers:record-payment`. It is built once, when the module loads, and also holds the rows
 * marked `outsideTable`, which `IPC_CHANNELS` leaves out.
 */
const rows = new Map(Object.values<ChannelEntry>(channels).map(row => [row.channel, row]))

/**
 * Undefined for a string that names no channel, so a caller has to deal with that case before it
 * reads a flag. As the lookup goes through a Map, a name such as `constructor` finds nothing,
 * where a plain object would hand back an inherited member.
 */
export const rowOf = (channel: string): ChannelEntry | undefined => rows.get(channel)
