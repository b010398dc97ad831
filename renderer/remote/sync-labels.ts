/*
 * Holds the texts of the cloud sync display in English and Arabic. The ones for failed and pending
 * events carry a {count} placeholder, which syncState fills in both languages before the label is
 * shown.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * Checked with satisfies rather than a type annotation, so a misspelt key such as sync.pendng
 * stays a compile error.
 */
export const sync = {
  title: { en: 'Cloud sync (central)', ar: 'المزامنة السحابية (المركزية)' },
  description: {
    en: 'Sales and stock events upload to the central server automatically for mobile. Selling always works, even offline.',
    ar: 'تُرفع أحداث البيع والمخزون إلى السيرفر المركزي تلقائيًا ليراها الجوال. البيع يعمل دائمًا حتى بدون إنترنت.',
  },
  unknown: { en: '…', ar: '…' },
  disabled: {
    en: 'Disabled (no backend or device registration)',
    ar: 'غير مفعّل (لا Backend أو لا تسجيل جهاز)',
  },
  failed: { en: 'Failed: {count}', ar: 'فشل: {count}' },
  pending: { en: 'Pending: {count}', ar: 'بانتظار: {count}' },
  synced: { en: 'Synced ✓', ar: 'متزامن ✓' },
  lastSync: { en: 'Last sync: ', ar: 'آخر مزامنة: ' },
  syncNow: { en: 'Sync now', ar: 'مزامنة الآن' },
} satisfies Record<string, Label>
