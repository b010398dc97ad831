/*
 * Maps each route to a page that is loaded on demand, and renders the one asked for. Pages take
 * different props, so each loader returns a small wrapper that picks what its page needs from one
 * common set. A café can replace single pages; where it has no page of its own, the common table
 * applies.
 */
import type { ComponentType } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { DatabaseStatus } from '#contract/runtime.ts'
import type { SiteMode } from '#renderer/online/site-view.ts'
import type { Variant } from '#renderer/restaurant/orders/order-view.ts'
import { lazyWithRetry } from '#renderer/ui/lazy-with-retry.ts'
import type { RouteId } from './routes.ts'

interface ModuleProps {
  readonly user: AuthenticatedUser
  readonly database: DatabaseStatus
  readonly version: string
  readonly track: BusinessTrack | null
  /** Called after the user changes their own password, which ends all their sessions. */
  readonly onPasswordChanged: () => Promise<void>
}

/**
 * Fixes the props type once, so that each loader below must return a component that accepts the
 * common set.
 */
const page = lazyWithRetry<ModuleProps>

/**
 * For pages that need nothing but the user, which they call actor. The wrapper is made while
 * loading and not while rendering, so its identity holds and the page keeps its state between
 * renders.
 */
const forActor = (load: () => Promise<ComponentType<{ readonly actor: AuthenticatedUser }>>) =>
  page(async () => {
    const Page = await load()
    return ({ user }) => <Page actor={user} />
  })

/**
 * Serves 'orders', 'kitchen' and 'incoming-orders' from one page. Each call makes its own wrapper,
 * so React sees three component types, and moving between these routes starts the page afresh
 * instead of carrying its state over.
 */
const ordersPage = (variant: Variant) =>
  page(async () => {
    const { OrdersPage } = await import('#renderer/restaurant/orders/orders-page.tsx')
    return ({ user }) => <OrdersPage actor={user} variant={variant} />
  })

/**
 * Serves 'online' in mode 'site' and 'voice' in mode 'voice', with separate wrappers as for the
 * orders page.
 */
const onlineSitePage = (mode: SiteMode) =>
  page(async () => {
    const { OnlineSitePage } = await import('#renderer/online/online-site-page.tsx')
    return ({ user, track }) => <OnlineSitePage actor={user} mode={mode} track={track} />
  })

/**
 * A record over every route id: a new row in the route table doesn't compile until it has a page
 * here.
 */
type Pages = Record<RouteId, ReturnType<typeof page>>

/** Each page is loaded when it is first opened. */
const PAGES: Pages = {
  dashboard: page(async () => {
    // Takes its prop as user, not actor, and needs the database status too, so forActor doesn't
    // fit.
    const { DashboardShellPage } = await import('#renderer/dashboard/dashboard-shell-page.tsx')
    return ({ user, database, version }) => (
      <DashboardShellPage user={user} database={database} version={version} />
    )
  }),
  register: forActor(async () => (await import('#renderer/sales/register/register-page.tsx')).RegisterPage),
  products: forActor(
    async () => (await import('#renderer/catalog/product-management-page.tsx')).ProductManagementPage,
  ),
  inventory: forActor(
    async () => (await import('#renderer/inventory/inventory-management-page.tsx')).InventoryManagementPage,
  ),
  menu: forActor(async () => (await import('#renderer/restaurant/menu/menu-page.tsx')).MenuPage),
  orders: ordersPage('orders'),
  kitchen: ordersPage('kitchen'),
  'incoming-orders': ordersPage('incoming'),
  online: onlineSitePage('site'),
  voice: onlineSitePage('voice'),
  tables: forActor(
    async () => (await import('#renderer/restaurant/tables/tables-management-page.tsx')).TablesManagementPage,
  ),
  shifts: forActor(
    async () => (await import('#renderer/cashdesk/shifts-management-page.tsx')).ShiftsManagementPage,
  ),
  cash: forActor(
    async () => (await import('#renderer/cashdesk/cash-management-page.tsx')).CashManagementPage,
  ),
  accounting: forActor(async () => (await import('#renderer/accounting/accounting-page.tsx')).AccountingPage),
  customers: forActor(
    async () =>
      (await import('#renderer/sales/customers/customer-management-page.tsx')).CustomerManagementPage,
  ),
  purchases: forActor(
    async () =>
      (await import('#renderer/procurement/purchases/purchase-management-page.tsx')).PurchaseManagementPage,
  ),
  suppliers: forActor(
    async () =>
      (await import('#renderer/procurement/suppliers/supplier-management-page.tsx')).SupplierManagementPage,
  ),
  invoices: page(async () => {
    // Needs the track besides the user.
    const { InvoicesPage } = await import('#renderer/sales/invoices/invoices-page.tsx')
    return ({ user, track }) => <InvoicesPage actor={user} track={track} />
  }),
  returns: forActor(
    async () => (await import('#renderer/returns/returns-management-page.tsx')).ReturnsManagementPage,
  ),
  reports: forActor(
    async () => (await import('#renderer/reports/reports-management-page.tsx')).ReportsManagementPage,
  ),
  users: forActor(async () => (await import('#renderer/access/user-management-page.tsx')).UserManagementPage),
  audit: forActor(
    async () => (await import('#renderer/access/audit-management-page.tsx')).AuditManagementPage,
  ),
  settings: page(async () => {
    // The only page that receives onPasswordChanged.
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
const CAFE_PAGES: Partial<Pages> = {
  register: forActor(
    async () => (await import('#renderer/restaurant/register/restaurant-pos-page.tsx')).RestaurantPosPage,
  ),
}

/**
 * The route id is split off here, so the page gets only the common props.
 */
export function ModuleRouter({ routeId, ...props }: ModuleProps & { readonly routeId: RouteId }) {
  // For 'register', a café gets RestaurantPosPage, while a store or a null track gets
  // RegisterPage. For 'cash', a café finds no entry of its own and falls through to the common
  // page.
  const own = props.track === 'cafe' ? CAFE_PAGES[routeId] : undefined
  // The table holds functions that return the component, hence the call. It runs on each render
  // and has to return the same component each time, since React unmounts a page whose component
  // type changes.
  const Module = (own ?? PAGES[routeId])()
  return <Module {...props} />
}
