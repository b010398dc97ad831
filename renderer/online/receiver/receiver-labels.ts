/*
 * Holds the receiver's texts in English and Arabic, in two tables that are read differently. The
 * first is read by fixed property names in the code. The second is looked up with the status
 * string of an order, which may be one it doesn't list, so its reader needs a fallback; "received"
 * and "pending" read the same there.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The satisfies clause checks that each entry has both languages yet keeps the exact keys, so a
 * misspelt key fails to compile. ReceiverState uses the English text of its labels as React keys,
 * so state, lastPull, pendingPushes and lastError must stay different from each other in English.
 */
export const receiver = {
  title: {
    en: 'Online orders (QR / drive-thru / tables)',
    ar: 'الطلبات الأونلاين (QR / السيارات / الطاولات)',
  },
  description: {
    en: 'Confirmed customer orders arrive in the kitchen; kitchen status changes are sent back. No port is opened on this computer.',
    ar: 'تصل طلبات العملاء المؤكدة إلى المطبخ تلقائيًا، وتُرسل حالات المطبخ (قيد التحضير / جاهز / مكتمل) للعميل. لا يفتح البرنامج أي منفذ على جهازك.',
  },
  serverAddress: { en: 'Server address', ar: 'رابط الخادم' },
  token: { en: 'Restaurant POS token', ar: 'رمز الكاشير للمطعم' },
  pasteToken: { en: 'Paste the token', ar: 'الصق الرمز الجديد هنا' },
  tokenNotSet: { en: '(not set)', ar: '(غير محفوظ)' },
  tokenSaved: { en: 'saved', ar: 'محفوظ' },
  saved: { en: 'Saved', ar: 'تم الحفظ' },
  test: { en: 'Test connection', ar: 'اختبار الاتصال' },
  connectionWorks: { en: 'Connection OK', ar: 'الاتصال يعمل' },
  start: { en: 'Start receiving', ar: 'تشغيل الاستقبال' },
  stop: { en: 'Stop receiving', ar: 'إيقاف الاستقبال' },
  syncNow: { en: 'Sync now', ar: 'مزامنة الآن' },
  synced: { en: 'Synced', ar: 'تمت المزامنة' },
  state: { en: 'State', ar: 'الحالة' },
  receiving: { en: 'receiving', ar: 'يستقبل' },
  stopped: { en: 'stopped', ar: 'متوقف' },
  lastPull: { en: 'last pull', ar: 'آخر استقبال' },
  pendingPushes: { en: 'pending status updates', ar: 'حالات بانتظار الإرسال' },
  lastError: { en: 'last error', ar: 'آخر خطأ' },
  items: { en: 'Items', ar: 'الأصناف' },
  payment: { en: 'Payment', ar: 'الدفع' },
  kitchen: { en: 'Kitchen', ar: 'المطبخ' },
} satisfies Record<string, Label>

/** "received" is how the platform calls an order that the kitchen hasn't begun. */
export const KITCHEN_STATUS: Readonly<Record<string, Label>> = {
  received: { en: 'New', ar: 'جديد' },
  pending: { en: 'New', ar: 'جديد' },
  preparing: { en: 'Preparing', ar: 'قيد التحضير' },
  ready: { en: 'Ready', ar: 'جاهز' },
  completed: { en: 'Completed', ar: 'مكتمل' },
  cancelled: { en: 'Cancelled', ar: 'ملغى' },
}
