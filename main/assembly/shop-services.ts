import { type AccessOptions, accessHandlers, createPhase1Services } from '#main/access/index.ts'
import { applyVatToAllProducts, catalogHandlers, createPhase3Services } from '#main/catalog/index.ts'
import { zatcaConfigurations } from '#main/einvoicing/index.ts'
import { createPhase6Services, inventoryHandlers, purchaseInvoiceSequences } from '#main/inventory/index.ts'
import type { Db, Handler } from '#main/runtime/index.ts'
import { invoiceSequences } from '#main/sales/index.ts'
import { createPhase15Services, settingsHandlers } from '#main/settings/index.ts'

export type ShopServices = ReturnType<typeof createShopServices>

/** The services that work on a shop's database, in the order in which they need each other. */
export function createShopServices(db: Db, options: AccessOptions = {}) {
  const access = createPhase1Services(db, options)
  access.bootstrap.seedSystemAccess()
  const catalog = createPhase3Services(db)
  catalog.seed.seedDefaults()
  const inventory = createPhase6Services(db)
  const settings = createPhase15Services(db, {
    applyVatToAllProducts,
    invoiceSequences,
    purchaseInvoiceSequences,
    zatcaConfigurations,
    userDataFolder: options.userDataFolder,
  })
  settings.seed.seedDefaults()
  return { access, catalog, inventory, settings }
}

export const shopHandlers = ({ access, catalog, inventory, settings }: ShopServices): readonly Handler[] => [
  ...accessHandlers(access),
  ...catalogHandlers(catalog),
  ...inventoryHandlers(inventory),
  ...settingsHandlers(settings),
]
