import type { Label } from '#common/label.ts'
import { labelAmong } from './label-among.ts'

/** What backups and their restore say. */
export const backupMessages = {
  backupUnknown: {
    en: 'The requested backup was not found.',
    ar: 'النسخة الاحتياطية المطلوبة غير موجودة.',
  },
  backupPassed: {
    en: 'Backup file passed checksum and SQLite validation.',
    ar: 'ملف النسخة الاحتياطية سليم.',
  },
  backupReadable: {
    en: 'Backup file passed SQLite validation. No checksum was kept for it.',
    ar: 'ملف النسخة الاحتياطية قاعدة بيانات سليمة، ولم يُحفظ له رمز تحقق.',
  },
  backupMissing: {
    en: 'Backup file is missing from local storage.',
    ar: 'ملف النسخة الاحتياطية غير موجود على هذا الجهاز.',
  },
  backupNoDatabase: {
    en: 'Backup file is not a valid SQLite database.',
    ar: 'ملف النسخة الاحتياطية ليس قاعدة بيانات صالحة.',
  },
  backupChanged: {
    en: 'Backup checksum does not match the recorded manifest.',
    ar: 'تغيّر ملف النسخة الاحتياطية أو تلف منذ إنشائه.',
  },
  backupDamaged: {
    en: "The shop's data were already damaged when this backup was made. Choose an older one.",
    ar: 'كانت بيانات المحل تالفة عند إنشاء هذه النسخة. اختر نسخة أقدم.',
  },
  backupOfAnother: {
    en: 'This file is a database, but not one of this application.',
    ar: 'هذا الملف قاعدة بيانات، لكنها لا تخص هذا التطبيق.',
  },
  restoreNotConfirmed: {
    en: 'Type RESTORE to confirm database restore.',
    ar: 'اكتب RESTORE لتأكيد استعادة قاعدة البيانات.',
  },
  lastInvoiceNeeded: {
    en: 'This device cannot know which invoices were issued after the backup. Enter the number of the last invoice that was printed. The last one in the backup is {detail}.',
    ar: 'لا يعرف هذا الجهاز الفواتير التي صدرت بعد النسخة الاحتياطية. أدخل رقم آخر فاتورة مطبوعة. آخر رقم في النسخة هو {detail}.',
  },
  lastInvoiceTooLow: {
    en: 'This number is lower than {detail}, which was issued already. Look at the latest printed invoice.',
    ar: 'هذا الرقم أقل من {detail} الذي سبق إصداره. انظر إلى أحدث فاتورة مطبوعة.',
  },
  lastInvoiceTooHigh: {
    en: 'This number is far above {detail}, the last one known. Check its digits.',
    ar: 'هذا الرقم أعلى بكثير من آخر رقم معروف، وهو {detail}. تحقق من خاناته.',
  },
  restoreNotStarted: {
    en: 'The safety copy of the current database could not be verified, so the restore was not started. Nothing was changed.',
    ar: 'تعذر التحقق من نسخة الأمان لقاعدة البيانات الحالية، لذلك لم تبدأ الاستعادة. لم يتغير شيء.',
  },
  recoveryFailed: {
    en: 'The backup could not take the place of the damaged file. Close other programs, restart the computer and try again.',
    ar: 'تعذر وضع النسخة الاحتياطية مكان الملف التالف. أغلق البرامج الأخرى وأعد تشغيل الجهاز ثم حاول مرة أخرى.',
  },
  shopStillThere: {
    en: 'The data file of the shop is there after all. Start the application again.',
    ar: 'ملف بيانات المحل موجود. أعد تشغيل التطبيق.',
  },
  restoreFailed: {
    en: 'Restore failed while replacing the database. The previous database was put back. Restart the application.',
    ar: 'فشلت الاستعادة أثناء استبدال قاعدة البيانات، وأُعيدت قاعدة البيانات السابقة. أعد تشغيل التطبيق.',
  },
} as const

/** What the check of a backup said, in both languages. */
export const backupMessageLabel = (text: string): Label => labelAmong(Object.values(backupMessages), text)
