import type { BusinessTrack } from '#contract/business-track.ts'

export interface Notice {
  readonly en: string
  readonly ar: string
}

const NAMES: Readonly<Record<BusinessTrack, Notice>> = {
  retail: { en: 'store', ar: 'المتجر' },
  cafe: { en: 'café', ar: 'الكافيه' },
}

/** What the start has to tell about the business track. */
export const NOTICES = {
  restored: (track: BusinessTrack): Notice => ({
    en: `The record of the business activity was unreadable. The ${NAMES[track].en} data, changed last, was opened. If you worked in the other activity, switch to it in the settings before you sell.`,
    ar: `تعذرت قراءة سجل نوع النشاط، ففُتحت بيانات ${NAMES[track].ar} لأنها الأحدث. إذا كنت تعمل في النشاط الآخر فبدّل إليه من الإعدادات قبل البيع.`,
  }),
  dropped: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data could not be opened. The application goes on with the data used before.`,
    ar: `تعذر فتح بيانات ${NAMES[track].ar}. يستمر البرنامج على البيانات المستخدمة سابقاً.`,
  }),
  postponed: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data could not take over the shop's details and invoice numbers. The application goes on with the data used before, and tries again at its next start.`,
    ar: `تعذر نقل بيانات المنشأة وأرقام الفواتير إلى ${NAMES[track].ar}. يستمر البرنامج على البيانات المستخدمة سابقاً، ويعيد المحاولة عند التشغيل التالي.`,
  }),
}
