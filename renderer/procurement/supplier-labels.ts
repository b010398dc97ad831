/*
 * Holds the English and Arabic texts for the supplier screens and the supplier export, as plain
 * data without logic. Code picks a label by its key and passes it to the translator, which returns
 * the text for the current language. Words shared with other screens, such as name, phone and
 * balance, are taken from the common labels instead.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The check with satisfies demands both languages of an entry but keeps the exact keys, so a
 * misspelt key fails to compile; a plain Record type would let it through. The messages for
 * disabling and enabling carry the placeholder {name} in both languages, and a new wording has to
 * keep it.
 */
export const suppliers = {
  title: { en: 'Suppliers', ar: 'الموردون' },
  description: {
    en: 'Manage supplier profiles, balances, and purchase history.',
    ar: 'إدارة ملفات الموردين والأرصدة وسجل المشتريات.',
  },
  newSupplier: { en: 'New supplier', ar: 'مورد جديد' },
  editSupplier: { en: 'Edit supplier', ar: 'تعديل المورد' },
  disableSupplier: { en: 'Disable supplier', ar: 'تعطيل المورد' },
  purchaseHistory: { en: 'Purchase history', ar: 'سجل المشتريات' },
  statement: { en: 'Statement', ar: 'كشف حساب' },
  recordPayment: { en: 'Record payment', ar: 'تسجيل دفعة' },
  lastPurchase: { en: 'Last purchase', ar: 'آخر شراء' },
  suppliersWithBalance: { en: 'Suppliers with balance', ar: 'موردون برصيد' },
  pageDescription: {
    en: 'Profiles, accounts payable, payments, and purchase history.',
    ar: 'الملفات الشخصية والذمم الدائنة والمدفوعات وسجل المشتريات.',
  },
  searchNamePhoneEmail: { en: 'Search name, phone, or email', ar: 'بحث بالاسم أو الهاتف أو البريد' },
  loadingSuppliers: { en: 'Loading suppliers…', ar: 'جاري تحميل الموردين…' },
  createSupplier: { en: 'Create supplier', ar: 'إنشاء مورد' },
  reEnableSupplier: { en: 'Re-enable supplier', ar: 'إعادة تفعيل المورد' },
  disableMessage: {
    en: '{name} will no longer appear in purchase workflows.',
    ar: 'لن يظهر {name} في عمليات الشراء.',
  },
  enableMessage: {
    en: '{name} will be available for purchases again.',
    ar: 'سيكون {name} متاحاً للمشتريات مجدداً.',
  },
  thisSupplier: { en: 'This supplier', ar: 'هذا المورد' },
  recordSupplierPayment: { en: 'Record supplier payment', ar: 'تسجيل دفعة مورد' },
  supplierProfile: { en: 'Supplier profile', ar: 'ملف المورد' },
  allSuppliers: { en: 'All suppliers (active and disabled)', ar: 'كل الموردين (نشِط ومعطَّل)' },
  addedOn: { en: 'Added on', ar: 'أُضيف في' },
  totalBalance: { en: 'Total balance', ar: 'إجمالي الرصيد' },
  noSuppliers: { en: 'No suppliers found.', ar: 'لا يوجد موردون.' },
  viewSupplier: { en: 'View supplier', ar: 'عرض المورد' },
} satisfies Record<string, Label>
