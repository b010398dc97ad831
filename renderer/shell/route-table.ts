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

type Row = {
  readonly id: string
  readonly groupId: (typeof NAV_GROUPS)[number]['id']
  readonly label: Label
  readonly description: Label
  readonly icon: string
  readonly phase: number
  readonly permission: PermissionKey
}

const rows = [
  {
    id: 'dashboard',
    groupId: 'operations',
    label: { en: 'Dashboard', ar: 'لوحة التحكم' },
    description: {
      en: 'Workspace overview and live system status',
      ar: 'نظرة عامة على مساحة العمل وحالة النظام',
    },
    icon: 'layout-dashboard',
    phase: 2,
    permission: 'reports.read',
  },
  {
    id: 'register',
    groupId: 'operations',
    label: { en: 'Register', ar: 'نقطة البيع' },
    description: { en: 'Point of sale terminal workspace', ar: 'مساحة عمل نقطة البيع' },
    icon: 'calculator',
    phase: 4,
    permission: 'sales.read',
  },
  {
    id: 'orders',
    groupId: 'operations',
    label: { en: 'Orders', ar: 'الطلبات' },
    description: { en: 'Restaurant orders and kitchen workflow', ar: 'طلبات المطعم وسير عمل المطبخ' },
    icon: 'receipt-text',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'incoming-orders',
    groupId: 'operations',
    label: { en: 'Incoming orders', ar: 'الطلبات الواردة' },
    description: {
      en: 'Online orders arriving from your ordering site',
      ar: 'طلبات الموقع الإلكتروني الواردة إلى المتجر',
    },
    icon: 'inbox',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'menu',
    groupId: 'catalog',
    label: { en: 'Menu', ar: 'المنيو' },
    description: { en: 'Restaurant menu categories and items', ar: 'أقسام وأصناف منيو المطعم' },
    icon: 'utensils',
    phase: 22,
    permission: 'products.read',
  },
  {
    id: 'tables',
    groupId: 'operations',
    label: { en: 'Tables', ar: 'الطاولات' },
    description: { en: 'Dining tables and areas', ar: 'طاولات الصالة والمناطق' },
    icon: 'armchair',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'kitchen',
    groupId: 'operations',
    label: { en: 'Kitchen', ar: 'المطبخ' },
    description: { en: 'Kitchen display system', ar: 'شاشة المطبخ' },
    icon: 'chef-hat',
    phase: 22,
    permission: 'sales.read',
  },
  {
    id: 'online',
    groupId: 'operations',
    label: { en: 'Ordering site', ar: 'موقع الطلبات' },
    description: {
      en: 'Your ordering site, table QR codes and online orders',
      ar: 'موقع طلباتك ورموز QR للطاولات والطلبات أونلاين',
    },
    icon: 'globe',
    phase: 23,
    permission: 'sales.read',
  },
  {
    id: 'voice',
    groupId: 'operations',
    label: { en: 'Voice system', ar: 'النظام الصوتي' },
    description: {
      en: 'Drive-thru voice calls with your customers',
      ar: 'مكالمات الدرايف ثرو الصوتية مع عملائك',
    },
    icon: 'mic',
    phase: 23,
    permission: 'sales.complete',
  },
  {
    id: 'shifts',
    groupId: 'operations',
    label: { en: 'Shifts', ar: 'الورديات' },
    description: { en: 'Cashier shift opening and closing', ar: 'فتح وإغلاق ورديات الكاشير' },
    icon: 'clock',
    phase: 12,
    permission: 'shifts.read',
  },
  {
    id: 'products',
    groupId: 'catalog',
    label: { en: 'Products', ar: 'المنتجات' },
    description: { en: 'Product and category management', ar: 'إدارة المنتجات والفئات' },
    icon: 'package',
    phase: 3,
    permission: 'products.read',
  },
  {
    id: 'inventory',
    groupId: 'catalog',
    label: { en: 'Inventory', ar: 'المخزون' },
    description: { en: 'Stock levels and inventory movements', ar: 'مستويات المخزون وحركات المخزون' },
    icon: 'warehouse',
    phase: 6,
    permission: 'inventory.read',
  },
  {
    id: 'purchases',
    groupId: 'trading',
    label: { en: 'Purchases', ar: 'المشتريات' },
    description: {
      en: 'Supplier purchase invoices and receiving',
      ar: 'فواتير المشتريات من الموردين والاستلام',
    },
    icon: 'truck',
    phase: 7,
    permission: 'purchases.read',
  },
  {
    id: 'customers',
    groupId: 'trading',
    label: { en: 'Customers', ar: 'العملاء' },
    description: { en: 'Customer profiles, credit, and history', ar: 'ملفات العملاء والائتمان والسجل' },
    icon: 'users',
    phase: 8,
    permission: 'customers.read',
  },
  {
    id: 'suppliers',
    groupId: 'trading',
    label: { en: 'Suppliers', ar: 'الموردون' },
    description: { en: 'Supplier profiles and balances', ar: 'ملفات الموردين والأرصدة' },
    icon: 'factory',
    phase: 9,
    permission: 'suppliers.read',
  },
  {
    id: 'returns',
    groupId: 'trading',
    label: { en: 'Returns', ar: 'المرتجعات' },
    description: { en: 'Sales and purchase return workflows', ar: 'سير عمل مرتجعات المبيعات والمشتريات' },
    icon: 'undo',
    phase: 10,
    permission: 'returns.read',
  },
  {
    id: 'cash',
    groupId: 'finance',
    label: { en: 'Cash', ar: 'النقدية' },
    description: { en: 'Cash register, deposits, and reconciliation', ar: 'الصندوق والإيداعات والمطابقة' },
    icon: 'wallet',
    phase: 11,
    permission: 'cash.read',
  },
  {
    id: 'accounting',
    groupId: 'finance',
    label: { en: 'Accounting', ar: 'المحاسبة' },
    description: {
      en: 'Chart of accounts, journal, trial balance and ledgers',
      ar: 'دليل الحسابات والقيود وميزان المراجعة وكشوف الحسابات',
    },
    icon: 'calculator',
    phase: 24,
    permission: 'accounting.read',
  },
  {
    id: 'invoices',
    groupId: 'finance',
    label: { en: 'Invoices', ar: 'الفواتير' },
    description: {
      en: 'Sales invoices, details, printing and ZATCA status',
      ar: 'فواتير المبيعات وتفاصيلها وطباعتها وحالة ZATCA',
    },
    icon: 'receipt',
    phase: 23,
    permission: 'sales.read',
  },
  {
    id: 'reports',
    groupId: 'insights',
    label: { en: 'Reports', ar: 'التقارير' },
    description: { en: 'Operational and financial reporting', ar: 'التقارير التشغيلية والمالية' },
    icon: 'chart',
    phase: 13,
    permission: 'reports.read',
  },
  {
    id: 'users',
    groupId: 'administration',
    label: { en: 'Users', ar: 'المستخدمون' },
    description: { en: 'Employees, roles, and permissions', ar: 'الموظفون والأدوار والصلاحيات' },
    icon: 'users',
    phase: 1,
    permission: 'users.read',
  },
  {
    id: 'audit',
    groupId: 'administration',
    label: { en: 'Audit logs', ar: 'سجل التدقيق' },
    description: { en: 'Security and operational activity history', ar: 'سجل النشاط الأمني والتشغيلي' },
    icon: 'scroll-text',
    phase: 17,
    permission: 'audit.read',
  },
  {
    id: 'settings',
    groupId: 'administration',
    label: { en: 'Settings', ar: 'الإعدادات' },
    description: {
      en: 'Company, branch, printer, and system settings',
      ar: 'إعدادات الشركة والفرع والطابعة والنظام',
    },
    icon: 'settings',
    phase: 15,
    permission: 'settings.read',
  },
  {
    id: 'zatca',
    groupId: 'administration',
    label: { en: 'ZATCA Portal', ar: 'بوابة ZATCA' },
    description: {
      en: 'Fatoora Phase 2 onboarding, signing, reporting & clearance',
      ar: 'بوابة الفوترة الإلكترونية - الربط والإرسال',
    },
    icon: 'shield-check',
    phase: 17,
    permission: 'zatca.view',
  },
] as const satisfies readonly Row[]

export type RouteId = (typeof rows)[number]['id']
export type RouteIcon = (typeof rows)[number]['icon']
export type ShellRoute = Row & { readonly id: RouteId; readonly icon: RouteIcon }

/** Every page of the workspace, in sidebar order. An inaccessible route falls back to the first allowed. */
export const SHELL_ROUTES: readonly ShellRoute[] = rows

export const DEFAULT_ROUTE_ID: RouteId = 'dashboard'
