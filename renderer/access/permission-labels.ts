/*
 * Turns permission keys and group names into text for the screen, in English or Arabic. One table
 * holds the words for the first part of a key, another those for the second, and both exported
 * functions look a word up and then let `textOf` choose between the label and the raw word. A
 * permission that has no entry in the tables therefore still shows up, only untranslated.
 */
import { type Direction, type Label, labelIn, shellLabel } from '#renderer/ui/language.ts'

/** Labels for the first part of a permission key, and for group names in lower case. */
export const permissionModules: Readonly<Record<string, Label>> = {
  authentication: { en: 'Authentication', ar: 'تسجيل الدخول' },
  auth: { en: 'Sign-in', ar: 'تسجيل الدخول' },
  audit: { en: 'Audit log', ar: 'سجل التدقيق' },
  products: { en: 'Products', ar: 'المنتجات' },
  brands: { en: 'Brands', ar: 'العلامات التجارية' },
  categories: { en: 'Categories', ar: 'التصنيفات' },
  units: { en: 'Units', ar: 'الوحدات' },
  users: { en: 'Users', ar: 'المستخدمون' },
  roles: { en: 'Roles', ar: 'الأدوار' },
  permissions: { en: 'Permissions', ar: 'الصلاحيات' },
  catalog: { en: 'Catalog', ar: 'كتالوج المنتجات' },
  sales: { en: 'Sales', ar: 'المبيعات' },
  customers: { en: 'Customers', ar: 'العملاء' },
  stock: { en: 'Inventory', ar: 'المخزون' },
  printing: { en: 'Printing', ar: 'الطباعة' },
  inventory: { en: 'Inventory', ar: 'المخزون' },
  purchases: { en: 'Purchases', ar: 'المشتريات' },
  suppliers: { en: 'Suppliers', ar: 'الموردون' },
  returns: { en: 'Returns', ar: 'المرتجعات' },
  cash: { en: 'Cash', ar: 'النقدية' },
  shifts: { en: 'Shifts', ar: 'الورديات' },
  reports: { en: 'Reports', ar: 'التقارير' },
  settings: { en: 'Settings', ar: 'الإعدادات' },
  backup: { en: 'Backup', ar: 'النسخ الاحتياطي' },
  accounting: { en: 'Accounting', ar: 'المحاسبة' },
  ai: { en: 'AI', ar: 'الذكاء الاصطناعي' },
  zatca: { en: 'ZATCA', ar: 'ZATCA' },
}

/** Labels for the second part of a permission key. */
export const permissionActions: Readonly<Record<string, Label>> = {
  read: { en: 'Read', ar: 'عرض' },
  create: { en: 'Create', ar: 'إنشاء' },
  update: { en: 'Update', ar: 'تعديل' },
  disable: { en: 'Disable', ar: 'تعطيل' },
  import: { en: 'Import', ar: 'استيراد' },
  complete: { en: 'Complete', ar: 'إتمام' },
  suspend: { en: 'Suspend', ar: 'تعليق' },
  cancel: { en: 'Cancel', ar: 'إلغاء' },
  discount: { en: 'Discount', ar: 'خصم' },
  manage: { en: 'Manage', ar: 'إدارة' },
  post: { en: 'Post', ar: 'ترحيل' },
  return: { en: 'Return', ar: 'مرتجع' },
  pay: { en: 'Pay', ar: 'دفع' },
  adjust: { en: 'Adjust', ar: 'تعديل' },
  print: { en: 'Print', ar: 'طباعة' },
  receive: { en: 'Receive', ar: 'استلام' },
  issue: { en: 'Issue', ar: 'صرف' },
  writeoff: { en: 'Write off', ar: 'إتلاف' },
  stocktake: { en: 'Stocktake', ar: 'جرد' },
  open: { en: 'Open', ar: 'فتح' },
  transact: { en: 'Transact', ar: 'معاملات' },
  close: { en: 'Close', ar: 'إغلاق' },
  restore: { en: 'Restore', ar: 'استعادة' },
  assign: { en: 'Assign', ar: 'تعيين' },
  login: { en: 'Login', ar: 'تسجيل دخول' },
  logout: { en: 'Logout', ar: 'تسجيل خروج' },
  session: { en: 'Restore session', ar: 'استعادة الجلسة' },
  configure: { en: 'Configure', ar: 'إعداد' },
  use: { en: 'Use', ar: 'استخدام' },
  export: { en: 'Export', ar: 'تصدير' },
  view: { en: 'View', ar: 'عرض' },
}

/**
 * `word` is what the caller looked up, and it is shown unchanged when there is no label, so an
 * unknown name stays readable instead of leaving a gap.
 */
const textOf = (label: Label | undefined, word: string, direction: Direction): string =>
  label ? shellLabel(label, direction) : word

/** Only the first two parts of a key are shown: "auth.session.restore" reads Sign-in / Restore session. */
export function formatPermissionLabel(key: string, direction: Direction): string {
  // The defaults keep both parts strings when a key has no dot, so that the lookups and the joined
  // text below never meet undefined.
  const [area = '', verb = ''] = key.split('.')
  const module = textOf(labelIn(permissionModules, area), area, direction)
  const action = textOf(labelIn(permissionActions, verb), verb, direction)
  // From right to left the action is put first: "sales.read" gives "Sales / Read" in English, and
  // the word for Read before the word for Sales in Arabic. `PermissionLabel` in the matrix splits
  // the text at this exact " / " and counts on this order to know which half to dim, so change the
  // two together, and keep " / " out of the labels themselves.
  return direction === 'rtl' ? `${action} / ${module}` : `${module} / ${action}`
}

/**
 * Only the lookup is in lower case: a group called "Sales" finds the entry `sales`, while one
 * without an entry keeps its own spelling on screen.
 */
export const permissionGroupLabel = (group: string, direction: Direction): string =>
  textOf(labelIn(permissionModules, group.toLowerCase()), group, direction)
