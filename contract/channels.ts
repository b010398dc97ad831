// Joins the channels of every group: the one table that both halves read.
import { runtimeChannels } from './runtime.ts'
import { accessChannels } from './access.ts'
import { auditChannels } from './audit.ts'
import { productsChannels } from './products.ts'
import { productImportChannels } from './product-import.ts'
import { catalogChannels } from './catalog.ts'
import { modifiersChannels } from './modifiers.ts'
import { restaurantChannels } from './restaurant.ts'
import { salesChannels } from './sales.ts'
import { customersChannels } from './customers.ts'
import { returnsChannels } from './returns.ts'
import { printingChannels } from './printing.ts'
import { inventoryChannels } from './inventory.ts'
import { purchasesChannels } from './purchases.ts'
import { suppliersChannels } from './suppliers.ts'
import { cashChannels } from './cash.ts'
import { shiftsChannels } from './shifts.ts'
import { accountingChannels } from './accounting.ts'
import { reportsChannels } from './reports.ts'
import { dashboardChannels } from './dashboard.ts'
import { tableExportChannels } from './table-export.ts'
import { settingsChannels } from './settings.ts'
import { backupChannels } from './backup.ts'
import { assistantChannels } from './assistant.ts'
import { onlineChannels } from './online.ts'
import { remoteChannels } from './remote.ts'
import { zatcaChannels } from './zatca.ts'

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
  ...purchasesChannels,
  ...suppliersChannels,
  ...cashChannels,
  ...shiftsChannels,
  ...accountingChannels,
  ...reportsChannels,
  ...dashboardChannels,
  ...tableExportChannels,
  ...settingsChannels,
  ...backupChannels,
  ...assistantChannels,
  ...onlineChannels,
  ...remoteChannels,
  ...zatcaChannels,
}
