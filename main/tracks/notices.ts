/*
 * Holds what start-up tells the user about business tracks, in English and Arabic. A caller picks
 * an entry of NOTICES, passes it the track, count or file name concerned, and hands the result to
 * a TellUser callback.
 */
import type { BusinessTrack } from '#contract/business-track.ts'

export interface Notice {
  readonly en: string
  readonly ar: string
}
export type TellUser = (notice: Notice) => void

/**
 * The Arabic names carry their article, while the English texts put "The" before the name.
 */
const NAMES: Readonly<Record<BusinessTrack, Notice>> = {
  retail: { en: 'store', ar: 'المتجر' },
  cafe: { en: 'café', ar: 'الكافيه' },
}

/** The messages about the business track that start-up shows to the user. */
export const NOTICES = {
  // Told after a rebuild of the state file, and only if the chosen track's database still holds
  // data.
  restored: (track: BusinessTrack): Notice => ({
    en: `The record of the business activity was unreadable. The ${NAMES[track].en} data was opened, as it is the most recent. If you worked in the other activity last, contact support before you sell.`,
    ar: `تعذرت قراءة سجل نوع النشاط، ففُتحت بيانات ${NAMES[track].ar} لأنها الأحدث. إذا كان آخر عملك في النشاط الآخر فتواصل مع الدعم قبل البيع.`,
  }),
  // For a first choice that failed: there is no earlier track, so the device database stays open.
  notSetUp: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data could not be set up. Choose the business activity again. If that doesn't help, contact support.`,
    ar: `تعذر إعداد بيانات ${NAMES[track].ar}. اختر نوع النشاط مرة أخرى، وإذا تكرر ذلك فتواصل مع الدعم.`,
  }),
  // Here an earlier track exists and the choice is given up.
  dropped: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data could not be opened. The application goes on with the data used before.`,
    ar: `تعذر فتح بيانات ${NAMES[track].ar}. يستمر البرنامج على البيانات المستخدمة سابقاً.`,
  }),
  // Unlike a dropped choice, this one stays in the state file, which is why the next start can try
  // again.
  postponed: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data could not take over the shop's details and invoice numbers. The application goes on with the data used before, and tries again at its next start.`,
    ar: `تعذر نقل بيانات المنشأة وأرقام الفواتير إلى ${NAMES[track].ar}. يستمر البرنامج على البيانات المستخدمة سابقاً، ويعيد المحاولة عند التشغيل التالي.`,
  }),
  // The track named is the one just left, not the one now open.
  eInvoicesLeft: (track: BusinessTrack, count: number): Notice => ({
    en: `E-invoices of the ${NAMES[track].en} that the tax authority has not received yet: ${count}. They are sent only while the ${NAMES[track].en} is open, so change back to it soon.`,
    ar: `فواتير إلكترونية في ${NAMES[track].ar} لم تصل إلى الهيئة بعد: ${count}. لا تُرسل إلا أثناء العمل في ${NAMES[track].ar}، فعُد إليه قريباً.`,
  }),
  // The escapes in the Arabic text are Unicode direction isolates: they keep the left-to-right
  // file name from disturbing the order of the sentence around it.
  earlierDataDamaged: (keptAs: string): Notice => ({
    en: `The file with the data from before the business activity was chosen is damaged. The shop doesn't need it, and nothing of the shop is missing. The file was kept as ${keptAs}.`,
    ar: `الملف الذي يحفظ البيانات السابقة لاختيار نوع النشاط تالف. لا يحتاج إليه المحل ولم يُفقد شيء من بياناته. حُفظ الملف باسم \u2068${keptAs}\u2069.`,
  }),
  unchecked: (track: BusinessTrack): Notice => ({
    en: `The ${NAMES[track].en} data was opened without the latest shop details and invoice numbers, because the data used before could not be read. Check the invoice numbering before you sell.`,
    ar: `فُتحت بيانات ${NAMES[track].ar} دون أحدث بيانات المنشأة وأرقام الفواتير، لتعذر قراءة البيانات المستخدمة سابقاً. تحقق من ترقيم الفواتير قبل البيع.`,
  }),
}
