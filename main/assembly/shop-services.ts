/*
 * Builds the subsystems of one shop over a single database handle, then flattens their handlers
 * into one list. Construction order carries the dependencies: what is passed by value, such as
 * sales into online or the documents runner into procurement, must already exist, while callbacks
 * reach services declared further down once they are called. Defaults are seeded during
 * construction, on every call. The returned object feeds the handler list, so a new subsystem has
 * to be added to both.
 */
import { type AccessOptions, accessHandlers, createAccessServices } from '#main/access/index.ts'
import {
  type AccountingOptions,
  accountingHandlers,
  createAccountingServices,
} from '#main/accounting/index.ts'
import { assistantHandlers, createAssistantServices } from '#main/assistant/index.ts'
import { cashDeskHandlers, createCashDeskServices } from '#main/cashdesk/index.ts'
import { applyVatToAllProducts, catalogHandlers, createCatalogServices } from '#main/catalog/index.ts'
import { createDocumentsServices, type DocumentsOptions, documentsHandlers } from '#main/documents/index.ts'
import {
  createEInvoicingServices,
  type EInvoicingOptions,
  eInvoicingHandlers,
} from '#main/einvoicing/index.ts'
import { correctOpenCounts, createInventoryServices, inventoryHandlers } from '#main/inventory/index.ts'
import { createOnlineServices, type OnlineOptions, onlineHandlers, ticketLink } from '#main/online/index.ts'
import {
  createProcurementServices,
  type ProcurementOptions,
  procurementHandlers,
} from '#main/procurement/index.ts'
import { createReportsServices, type ReportsOptions, reportsHandlers } from '#main/reports/index.ts'
import {
  createRestaurantServices,
  type RestaurantOptions,
  restaurantHandlers,
} from '#main/restaurant/index.ts'
import type { BackgroundJobs, Db, Handler } from '#main/runtime/index.ts'
import { createSalesServices, type SalesOptions, salesHandlers } from '#main/sales/index.ts'
import { createSettingsServices, settingsHandlers } from '#main/settings/index.ts'

interface ShopOptions
  extends AccessOptions,
    AccountingOptions,
    SalesOptions,
    DocumentsOptions,
    EInvoicingOptions,
    RestaurantOptions,
    Partial<ProcurementOptions>,
    ReportsOptions,
    OnlineOptions {
  /** A subsystem with background work adds it here; the application stops it. */
  readonly jobs: BackgroundJobs
  /**
   * Documents and e-invoicing receive the same options object, so one dialogs value has to satisfy
   * both types; the intersection settles the two inherited declarations.
   */
  readonly dialogs?: DocumentsOptions['dialogs'] & EInvoicingOptions['dialogs']
}

export type ShopServices = ReturnType<typeof createShopServices>

/** The services that work on a shop's database, from the lowest subsystem up. Calls upward are handed in here. */
export function createShopServices(db: Db, options: ShopOptions) {
  const access = createAccessServices(db, {
    ...options,
    // Stands after the spread, so it wins over an option of the same name. It reads online only
    // when called; a call before online is assigned below would throw a ReferenceError.
    onUserChange: () => online.site.windows.closeAdministration(),
  })
  access.bootstrap.seedSystemAccess()
  const catalog = createCatalogServices(db, { correctOpenCounts })
  catalog.seed.seedDefaults()
  const cashDesk = createCashDeskServices(db)
  cashDesk.seedDefaults()
  const sales = createSalesServices(db, ticketLink, {
    // Einvoicing is still unassigned while sales is being built, so createSalesServices may keep
    // this function but not call it. The options are spread after it, so an equally named option
    // replaces it.
    processSaleForZatca: (saleId): Promise<unknown> => einvoicing.issuance.processSaleForZatca(saleId),
    onTicketReleased: () => online.orders.exchangeSoon(),
    ...options,
  })
  const documents = createDocumentsServices(db, {
    canSignEInvoices: () => einvoicing.canSign(),
    ...options,
  })
  documents.seedDefaults()
  const einvoicing = createEInvoicingServices(db, options)
  const online = createOnlineServices(db, sales, options)
  // Needs online to be finished: two of its functions are read here at once, and only the status
  // callback looks it up later.
  const restaurant = createRestaurantServices(db, {
    onlineOrderLookup: online.findByKitchenOrder,
    noteHandOver: online.noteHandOver,
    onRestaurantOrderStatus: (orderId, status) => online.orders.notifyLocalStatus(orderId, status),
    ...options,
  })
  const inventory = createInventoryServices(db)
  const accounting = createAccountingServices(db, options)
  // A ledger from the options comes first, with accounting's own as the fallback. That is why
  // accounting is built earlier and ProcurementOptions is only partial in ShopOptions.
  const procurement = createProcurementServices(db, documents.runner, {
    ledger: options.ledger ?? accounting.ledger,
  })
  const reports = createReportsServices(db, documents.runner, accounting, options)
  const settings = createSettingsServices(db, { applyVatToAllProducts })
  settings.seed.seedDefaults()
  const assistant = createAssistantServices(db, options)
  return {
    access,
    catalog,
    cashDesk,
    sales,
    documents,
    einvoicing,
    restaurant,
    inventory,
    procurement,
    accounting,
    reports,
    settings,
    assistant,
    online,
  }
}

export const shopHandlers = (shop: ShopServices): readonly Handler[] => [
  ...accessHandlers(shop.access),
  ...catalogHandlers(shop.catalog),
  ...cashDeskHandlers(shop.cashDesk),
  ...salesHandlers(shop.sales),
  ...documentsHandlers(shop.documents, shop.sales),
  ...eInvoicingHandlers(shop.einvoicing),
  ...restaurantHandlers(shop.restaurant),
  ...inventoryHandlers(shop.inventory),
  ...procurementHandlers(shop.procurement),
  ...accountingHandlers(shop.accounting),
  ...reportsHandlers(shop.reports),
  ...settingsHandlers(shop.settings),
  ...assistantHandlers(shop.assistant),
  ...onlineHandlers(shop.online),
]
