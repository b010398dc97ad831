/*
 * Holds the one table of workspace pages, with the section, labels, icon and permission of each,
 * and derives the route types from it. Other modules build on those types: the mode lists name
 * routes by id, and the page table needs an entry for each. Adding a page therefore starts with a
 * row here, and the compiler then points to the page table. The mode lists aren't forced by types;
 * a test checks that each route is in at least one.
 */
import type { PermissionKey } from '#contract/permissions.ts'
import type { Label } from '#renderer/ui/language.ts'

/** The sections of the sidebar, from top to bottom. */
export const NAV_GROUPS = [
  { id: 'operations', label: { en: 'Operations', ar: 'العمليات' } },
  { id: 'catalog', label: { en: 'Catalog', ar: 'فهرس المنتجات' } },
  { id: 'trading', label: { en: 'Trading', ar: 'التجارة' } },
  { id: 'finance', label: { en: 'Finance', ar: 'المالية' } },
  { id: 'insights', label: { en: 'Insights', ar: 'التحليلات' } },
  { id: 'administration', label: { en: 'Administration', ar: 'الإدارة' } },
] as const satisfies readonly { id: string; label: Label }[]

/**
 * The loose shape that rows are checked against. The exact ids and icons come from the rows
 * themselves, further down.
 */
type Row = {
  readonly id: string
  /**
   * Must be the id of one of the sections above. Rows of a section needn't be adjacent: 'menu'
   * belongs to the catalog but stands among the operations rows.
   */
  readonly groupId: (typeof NAV_GROUPS)[number]['id']
  readonly label: Label
  /**
   * Any string passes here; RouteIcon narrows it to the names in use.
   */
  readonly icon: string
  /**
   * Shown on the placeholder page's badge. It has no part in the order of the rows.
   */
  readonly phase: number
  /**
   * One permission per route, and several routes can share it: 'sales.read' opens the register,
   * orders and invoices, among others, while 'voice' asks for 'sales.complete'.
   */
  readonly permission: PermissionKey
}

/**
 * The order matters beyond looks, because a user without access to a route lands on the first
 * allowed row. With only 'products.read' and no mode that is 'menu', as it comes before
 * 'products'; swapping the two would change where such users land. Keep ids unique, since routes
 * are looked up by id and the types don't catch a repeated one. Writing "as const satisfies"
 * checks each row yet keeps its literal values; a plain Row[] annotation would widen every id to
 * string.
 */
const rows = [
  {
    id: 'dashboard',
    groupId: 'operations',
    label: { en: 'Dashboard', ar: 'لوحة التحكم' },
    icon: 'layout-dashboard',
    phase: 2,
    permission: 'reports.read',
  },
  {
    id: 'register',
    groupId: 'operations',
    label: { en: 'Register', ar: 'نقطة البيع' },
    icon: 'calculator',
    phase: 4,
    permission: 'sales.read',
  },
  {
    id: 'orders',
    groupId: 'operations',
    label: { en: 'Orders', ar: 'الطلبات' },
    icon: 'receipt-text',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'incoming-orders',
    groupId: 'operations',
    label: { en: 'Incoming orders', ar: 'الطلبات الواردة' },
    icon: 'inbox',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'menu',
    groupId: 'catalog',
    label: { en: 'Menu', ar: 'المنيو' },
    icon: 'utensils',
    phase: 22,
    permission: 'products.read',
  },
  {
    id: 'tables',
    groupId: 'operations',
    label: { en: 'Tables', ar: 'الطاولات' },
    icon: 'armchair',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'kitchen',
    groupId: 'operations',
    label: { en: 'Kitchen', ar: 'المطبخ' },
    icon: 'chef-hat',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'online',
    groupId: 'operations',
    label: { en: 'Ordering site', ar: 'موقع الطلبات' },
    icon: 'globe',
    phase: 23,
    permission: 'sales.read',
  },
  {
    id: 'voice',
    groupId: 'operations',
    label: { en: 'Voice system', ar: 'النظام الصوتي' },
    icon: 'mic',
    phase: 23,
    permission: 'sales.complete',
  },
  {
    id: 'shifts',
    groupId: 'operations',
    label: { en: 'Shifts', ar: 'الورديات' },
    icon: 'clock',
    phase: 12,
    permission: 'shifts.read',
  },
  {
    id: 'products',
    groupId: 'catalog',
    label: { en: 'Products', ar: 'المنتجات' },
    icon: 'package',
    phase: 3,
    permission: 'products.read',
  },
  {
    id: 'inventory',
    groupId: 'catalog',
    label: { en: 'Inventory', ar: 'المخزون' },
    icon: 'warehouse',
    phase: 6,
    permission: 'inventory.read',
  },
  {
    id: 'purchases',
    groupId: 'trading',
    label: { en: 'Purchases', ar: 'المشتريات' },
    icon: 'truck',
    phase: 7,
    permission: 'purchases.read',
  },
  {
    id: 'customers',
    groupId: 'trading',
    label: { en: 'Customers', ar: 'العملاء' },
    icon: 'users',
    phase: 8,
    permission: 'customers.read',
  },
  {
    id: 'suppliers',
    groupId: 'trading',
    label: { en: 'Suppliers', ar: 'الموردون' },
    icon: 'factory',
    phase: 9,
    permission: 'suppliers.read',
  },
  {
    id: 'returns',
    groupId: 'trading',
    label: { en: 'Returns', ar: 'المرتجعات' },
    icon: 'undo',
    phase: 10,
    permission: 'returns.read',
  },
  {
    id: 'cash',
    groupId: 'finance',
    label: { en: 'Cash', ar: 'النقدية' },
    icon: 'wallet',
    phase: 11,
    permission: 'cash.read',
  },
  {
    id: 'accounting',
    groupId: 'finance',
    label: { en: 'Accounting', ar: 'المحاسبة' },
    icon: 'calculator',
    phase: 24,
    permission: 'accounting.read',
  },
  {
    id: 'invoices',
    groupId: 'finance',
    label: { en: 'Invoices', ar: 'الفواتير' },
    icon: 'receipt',
    phase: 23,
    permission: 'sales.read',
  },
  {
    id: 'reports',
    groupId: 'insights',
    label: { en: 'Reports', ar: 'التقارير' },
    icon: 'chart',
    phase: 13,
    permission: 'reports.read',
  },
  {
    id: 'users',
    groupId: 'administration',
    label: { en: 'Users', ar: 'المستخدمون' },
    icon: 'users',
    phase: 1,
    permission: 'users.read',
  },
  {
    id: 'audit',
    groupId: 'administration',
    label: { en: 'Audit logs', ar: 'سجل التدقيق' },
    icon: 'scroll-text',
    phase: 17,
    permission: 'audit.read',
  },
  {
    id: 'settings',
    groupId: 'administration',
    label: { en: 'Settings', ar: 'الإعدادات' },
    icon: 'settings',
    phase: 15,
    permission: 'settings.read',
  },
  {
    id: 'zatca',
    groupId: 'administration',
    label: { en: 'ZATCA Portal', ar: 'بوابة ZATCA' },
    icon: 'shield-check',
    phase: 17,
    permission: 'zatca.view',
  },
] as const satisfies readonly Row[]

/**
 * The union of the ids above, so a misspelled route in a mode list or page table fails to compile.
 */
export type RouteId = (typeof rows)[number]['id']
/**
 * Smaller than the set of routes, as two icons serve twice: 'calculator' for the register and
 * accounting, 'users' for customers and users.
 */
export type RouteIcon = (typeof rows)[number]['icon']
/**
 * Narrows id and icon but leaves the other fields as wide as in Row, so that code can compare a
 * route's permission with any permission key.
 */
export type ShellRoute = Row & { readonly id: RouteId; readonly icon: RouteIcon }

/** Every page of the workspace, in sidebar order. An inaccessible route falls back to the first allowed. */
export const SHELL_ROUTES: readonly ShellRoute[] = rows

/**
 * Also the last resort when no route is allowed: the routes test expects it for a user with no
 * permissions. Getting this id is therefore no proof that the user holds 'reports.read'.
 */
export const DEFAULT_ROUTE_ID: RouteId = 'dashboard'
