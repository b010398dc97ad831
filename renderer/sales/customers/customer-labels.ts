/*
 * Holds the English and Arabic texts of the customer pages and dialogs, which pick an entry and
 * pass it to `t`. Words shared with other pages, such as "Phone" or "Balance", come from `common`
 * instead.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks each entry but keeps the exact keys, so a misspelt one fails to compile where
 * it is used. {name} in the two status messages is replaced by code, so it has to stay as it is in
 * both languages; `thisCustomer` takes its place if the name is empty. `cashInNoShift` is the hint
 * under the payment method while cash is chosen.
 */
export const customers = {
  title: { en: 'Customers', ar: 'العملاء' },
  newCustomer: { en: 'New customer', ar: 'عميل جديد' },
  editCustomer: { en: 'Edit customer', ar: 'تعديل العميل' },
  creditLimit: { en: 'Credit limit', ar: 'حد الائتمان' },
  recordPayment: { en: 'Record payment', ar: 'تسجيل دفعة' },
  disableCustomer: { en: 'Disable customer', ar: 'تعطيل العميل' },
  cashInNoShift: {
    en: 'No shift counts this cash. In the drawer, it will be a surplus.',
    ar: 'لا تُحتسب هذه الدفعة النقدية في أي وردية، وستظهر زيادةً في الدرج.',
  },
  paymentMethod: { en: 'Payment method', ar: 'طريقة الدفع' },
  withBalance: { en: 'With balance', ar: 'برصيد' },
  pageDescription: {
    en: 'Profiles, credit limits, debt payments, and account statements.',
    ar: 'الملفات الشخصية وحدود الائتمان ومدفوعات الديون وكشوف الحساب.',
  },
  searchNamePhone: { en: 'Search name or phone', ar: 'بحث بالاسم أو الهاتف' },
  loadingCustomers: { en: 'Loading customers…', ar: 'جاري تحميل العملاء…' },
  createCustomer: { en: 'Create customer', ar: 'إنشاء عميل' },
  reEnableCustomer: { en: 'Re-enable customer', ar: 'إعادة تفعيل العميل' },
  disableMessage: {
    en: '{name} will no longer appear in the register customer list.',
    ar: 'لن يظهر {name} في قائمة عملاء نقطة البيع.',
  },
  enableMessage: {
    en: '{name} will be available for credit sales again.',
    ar: 'سيكون {name} متاحاً للمبيعات الآجلة مجدداً.',
  },
  thisCustomer: { en: 'This customer', ar: 'هذا العميل' },
  recordCustomerPayment: { en: 'Record customer payment', ar: 'تسجيل دفعة عميل' },
  customerProfile: { en: 'Customer profile', ar: 'ملف العميل' },
  noCustomers: { en: 'No customers found.', ar: 'لا يوجد عملاء.' },
  noDocuments: { en: 'No invoices yet', ar: 'لا توجد فواتير بعد' },
  transfer: { en: 'Transfer', ar: 'تحويل' },
  viewCustomer: { en: 'View customer', ar: 'عرض العميل' },
  zeroIsNoLimit: { en: '0 means no limit.', ar: 'الصفر يعني بلا حد.' },
} satisfies Record<string, Label>
