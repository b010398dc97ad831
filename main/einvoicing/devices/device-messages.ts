/*
 * Holds the English and Arabic texts for refused or failed steps of a device, such as replacing
 * its key. The steps throw them as refusals, and `keyMessageOf` picks the one that fits a key
 * problem. The two key texts must stay distinct, because they send the user different ways: one to
 * a new device at once, the other to a restart first.
 */
import type { ZatcaKeyProblem } from '#contract/zatca-status.ts'

/** What is refused of a linked device. The portal shows the texts of its steps in Arabic only. */
export const deviceMessages = {
  deviceUnknown: { wording: 'ar', en: 'The device does not exist.', ar: 'الجهاز غير موجود.' },
  deviceUnlinked: {
    wording: 'ar',
    en: 'This device has been unlinked. Create a new one.',
    ar: 'فُكّ ربط هذا الجهاز — أنشئ جهازًا جديدًا.',
  },
  keysLost: {
    wording: 'ar',
    en: 'The keys of this device are missing or damaged. Link this computer anew by creating a new device.',
    ar: 'مفاتيح هذا الجهاز مفقودة أو تالفة. أعد الربط بإنشاء جهاز جديد.',
  },
  keysUnreadable: {
    wording: 'ar',
    en: 'The stored keys of this device could not be read, and will not be replaced. Restart the computer and try again. If that does not help and the settings offer no new key either, unlink the device to start over.',
    ar: 'تعذّرت قراءة مفاتيح هذا الجهاز المحفوظة، ولن تُستبدل. أعد تشغيل الجهاز ثم حاول من جديد. وإن استمرت المشكلة ولم تعرض صفحة الإعدادات إنشاء مفتاح جديد، ففك الربط للبدء من جديد.',
  },
  keyCertified: {
    wording: 'ar',
    en: 'The current key of this device has a certificate, so no new key is made. Unlink the device first to start over.',
    ar: 'صدرت شهادة لهذا الجهاز بمفتاحه الحالي — لا يُنشأ مفتاح جديد. فك الربط أولًا إن أردت البدء من جديد.',
  },
  keysNotDeleted: {
    wording: 'ar',
    en: "The device's key file could not be deleted, so the unlinking is not complete. Close any program that uses the file and try again.",
    ar: 'تعذّر حذف ملف مفاتيح الجهاز، فلم يكتمل فك الربط. أغلق أي برنامج يستخدم الملف ثم أعد المحاولة.',
  },
  // the detail is the library's own sentence, which names the field
  requestNotMade: { en: '{detail}', ar: 'تعذّر إنشاء طلب الشهادة: {detail}' },
} as const

/**
 * Anything but 'lost' gets the cautious text, since the keys may still be on the disk.
 * `generateCsr` asks for a message only while a state file exists; if the file is missing, it
 * makes a new key instead.
 */
export const keyMessageOf = (problem: ZatcaKeyProblem) =>
  problem === 'lost' ? deviceMessages.keysLost : deviceMessages.keysUnreadable
