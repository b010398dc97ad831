import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import type { SiteMode } from '#renderer/online/site-view.ts'
import type { Variant } from '#renderer/restaurant/orders/order-view.ts'
import { lazyWithRetry } from '#renderer/ui/lazy-with-retry.ts'
import { ModulePlaceholderPage } from './module-placeholder-page.tsx'
import type { RouteId } from './routes.ts'

interface ModuleProps {
  readonly user: AuthenticatedUser
  readonly database: DatabaseStatus
  readonly version: string
  readonly track: BusinessTrack | null
  /** Called after the user changes their own password, which ends all their sessions. */
  readonly onPasswordChanged: () => Promise<void>
}

const page = lazyWithRetry<ModuleProps>

const ordersPage = (variant: Variant) =>
  page(async () => {
    const { OrdersPage } = await import('#renderer/restaurant/orders/orders-page.tsx')
    return ({ user }) => <OrdersPage actor={user} variant={variant} />
  })

const onlineSitePage = (mode: SiteMode) =>
  page(async () => {
    const { OnlineSitePage } = await import('#renderer/online/online-site-page.tsx')
    return ({ user, track }) => <OnlineSitePage actor={user} mode={mode} track={track} />
  })

/** The implemented pages, each lazy-loaded when first opened. */
const PAGES: Partial<Record<RouteId, ReturnType<typeof page>>> = {
  dashboard: page(async () => {
    const { DashboardShellPage } = await import('#renderer/dashboard/dashboard-shell-page.tsx')
    return ({ user, database, version }) => (
      <DashboardShellPage user={user} database={database} version={version} />
    )
  }),
  register: page(async () => {
    const { RegisterPage } = await import('#renderer/sales/register/register-page.tsx')
    return ({ user }) => <RegisterPage actor={user} />
  }),
  products: page(async () => {
    const { ProductManagementPage } = await import('#renderer/catalog/product-management-page.tsx')
    return ({ user }) => <ProductManagementPage actor={user} />
  }),
  inventory: page(async () => {
    const { InventoryManagementPage } = await import('#renderer/inventory/inventory-management-page.tsx')
    return ({ user }) => <InventoryManagementPage actor={user} />
  }),
  menu: page(async () => {
    const { MenuPage } = await import('#renderer/restaurant/menu/menu-page.tsx')
    return ({ user }) => <MenuPage actor={user} />
  }),
  orders: ordersPage('orders'),
  kitchen: ordersPage('kitchen'),
  'incoming-orders': ordersPage('incoming'),
  online: onlineSitePage('site'),
  voice: onlineSitePage('voice'),
  tables: page(async () => {
    const { TablesManagementPage } = await import('#renderer/restaurant/tables/tables-management-page.tsx')
    return ({ user }) => <TablesManagementPage actor={user} />
  }),
  shifts: page(async () => {
    const { ShiftsManagementPage } = await import('#renderer/cashdesk/shifts-management-page.tsx')
    return ({ user }) => <ShiftsManagementPage actor={user} />
  }),
  cash: page(async () => {
    const { CashManagementPage } = await import('#renderer/cashdesk/cash-management-page.tsx')
    return ({ user }) => <CashManagementPage actor={user} />
  }),
  accounting: page(async () => {
    const { AccountingPage } = await import('#renderer/accounting/accounting-page.tsx')
    return ({ user }) => <AccountingPage actor={user} />
  }),
  customers: page(async () => {
    const { CustomerManagementPage } = await import('#renderer/sales/customers/customer-management-page.tsx')
    return ({ user }) => <CustomerManagementPage actor={user} />
  }),
  purchases: page(async () => {
    const { PurchaseManagementPage } = await import(
      '#renderer/procurement/purchases/purchase-management-page.tsx'
    )
    return ({ user }) => <PurchaseManagementPage actor={user} />
  }),
  suppliers: page(async () => {
    const { SupplierManagementPage } = await import(
      '#renderer/procurement/suppliers/supplier-management-page.tsx'
    )
    return ({ user }) => <SupplierManagementPage actor={user} />
  }),
  invoices: page(async () => {
    const { InvoicesPage } = await import('#renderer/sales/invoices/invoices-page.tsx')
    return ({ user, track }) => <InvoicesPage actor={user} track={track} />
  }),
  returns: page(async () => {
    const { ReturnsManagementPage } = await import('#renderer/returns/returns-management-page.tsx')
    return ({ user }) => <ReturnsManagementPage actor={user} />
  }),
  reports: page(async () => {
    const { ReportsManagementPage } = await import('#renderer/reports/reports-management-page.tsx')
    return ({ user }) => <ReportsManagementPage actor={user} />
  }),
  users: page(async () => {
    const { UserManagementPage } = await import('#renderer/access/user-management-page.tsx')
    return ({ user }) => <UserManagementPage actor={user} />
  }),
  audit: page(async () => {
    const { AuditManagementPage } = await import('#renderer/access/audit-management-page.tsx')
    return ({ user }) => <AuditManagementPage actor={user} />
  }),
  settings: page(async () => {
    const { SettingsManagementPage } = await import('#renderer/settings/settings-management-page.tsx')
    return ({ user, version, onPasswordChanged }) => (
      <SettingsManagementPage actor={user} version={version} onPasswordChanged={onPasswordChanged} />
    )
  }),
  zatca: page(async () => {
    const { ZatcaPortal } = await import('#renderer/einvoicing/zatca-portal.tsx')
    return () => <ZatcaPortal />
  }),
}

/** The café's own page for a route that a store has too. */
const CAFE_PAGES: typeof PAGES = {
  register: page(async () => {
    const { RestaurantPosPage } = await import('#renderer/restaurant/register/restaurant-pos-page.tsx')
    return ({ user }) => <RestaurantPosPage actor={user} />
  }),
}

export function ModuleRouter({ routeId, ...props }: ModuleProps & { readonly routeId: RouteId }) {
  const own = props.track === 'cafe' ? CAFE_PAGES[routeId] : undefined
  const Module = (own ?? PAGES[routeId])?.()
  return Module ? <Module {...props} /> : <ModulePlaceholderPage routeId={routeId} />
}
