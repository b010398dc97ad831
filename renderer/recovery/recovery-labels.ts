/*
 * Holds the English and Arabic texts for going back to a backup. Besides the recovery page, the
 * page for a new business, the reopen button and the invoice number field take texts from here, so
 * a change of wording shows in all the places that use the same key. The entries are plain data,
 * and the components choose between them by the state of the search, of the offer and of a running
 * request.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * Some texts depend on where they are drawn. The hint for the last invoice has the placeholder
 * {name}, which useWayBack fills with the last known number: for 1042 it reads "The last number
 * known here is 1042". Both languages must keep the placeholder. The help for a missing backup
 * says "this folder", so the folder's path has to stand right below it, and the text about the
 * kept file leads into that file's name. The satisfies check demands a Label for each entry but
 * keeps the exact keys, so a misspelt key fails to compile.
 */
export const recovery = {
  damaged: { en: 'The shop cannot open', ar: 'تعذر فتح المحل' },
  title: { en: 'The data file is damaged', ar: 'ملف البيانات تالف' },
  description: {
    en: 'This happens after a power cut or when a disk is failing.',
    ar: 'يحدث ذلك بعد انقطاع الكهرباء أو عند تعطل القرص.',
  },
  searching: { en: 'Looking for a backup', ar: 'البحث عن نسخة احتياطية' },
  searchingDescription: {
    en: 'The data file of the shop cannot be used.',
    ar: 'لا يمكن استخدام ملف بيانات المحل.',
  },
  gone: { en: 'The data file is gone', ar: 'ملف البيانات مفقود' },
  goneDescription: {
    en: 'It was deleted, moved or renamed, or its disk is missing. If you can put it back, nothing is lost.',
    ar: 'حُذف أو نُقل أو تغيّر اسمه، أو قرصه غير موصول. إن أعدته فلن يُفقد شيء.',
  },
  fileIsBack: { en: 'I have put the file back', ar: 'أعدت الملف إلى مكانه' },
  looking: {
    en: 'Looking for the newest sound backup. With a lot of data this takes a few minutes.',
    ar: 'جارٍ البحث عن أحدث نسخة احتياطية سليمة. قد يستغرق ذلك بضع دقائق إذا كانت البيانات كبيرة.',
  },
  newestBackup: { en: 'Newest sound backup', ar: 'أحدث نسخة احتياطية سليمة' },
  whatIsMissing: {
    en: 'The shop will not have what was entered after this time. Keep its papers for your accountant.',
    ar: 'لن يكون في المحل ما سُجّل بعد هذا الوقت. احتفظ بأوراقه للمحاسب.',
  },
  folder: { en: 'In the folder', ar: 'في المجلد' },
  maybeStrange: {
    en: 'It can be of another shop or till. Its products, sales and users then stand in this business, and only those users can sign in.',
    ar: 'قد تكون لمحل أو جهاز آخر. ستظهر منتجاتها ومبيعاتها ومستخدموها في هذا النشاط، ولن يتمكن من تسجيل الدخول سوى هؤلاء المستخدمين.',
  },
  keptAs: { en: 'The damaged file is kept as', ar: 'يُحفظ الملف التالف باسم' },
  goBack: { en: 'Go back to this backup', ar: 'الرجوع إلى هذه النسخة' },
  goingBack: { en: 'Going back to the backup…', ar: 'جارٍ الرجوع إلى النسخة الاحتياطية…' },
  preparing: { en: 'Preparing the shop…', ar: 'جارٍ تجهيز المحل…' },
  restarting: { en: 'The application starts again…', ar: 'يُعاد تشغيل التطبيق…' },
  noBackup: { en: 'No sound backup was found', ar: 'لم يُعثر على نسخة احتياطية سليمة' },
  noBackupHelp: {
    en: 'If you have a backup on another disk, copy its file, whose name begins with "backup-", into this folder and look again. Otherwise contact support and delete nothing.',
    ar: 'إذا كانت لديك نسخة احتياطية على قرص آخر، فانسخ ملفها الذي يبدأ اسمه بـ "backup-" إلى هذا المجلد ثم ابحث من جديد. وإلا فتواصل مع الدعم ولا تحذف أي ملف.',
  },
  beginAnew: { en: 'Begin with an empty shop', ar: 'البدء بمحل فارغ' },
  beginAnewHint: {
    en: 'Without products, customers, sales and users. The backups stay.',
    ar: 'بلا منتجات أو عملاء أو مبيعات أو مستخدمين. تبقى النسخ الاحتياطية محفوظة.',
  },
  lookAgain: { en: 'Look again', ar: 'البحث من جديد' },
  openOther: { en: 'Open the business used before', ar: 'فتح النشاط المستخدم سابقاً' },

  lastInvoice: { en: 'Number of the last printed invoice', ar: 'رقم آخر فاتورة مطبوعة' },
  lastInvoiceHint: {
    en: 'Look at the newest receipt, invoice or credit note. The last number known here is {name}: enter it if nothing was printed after it.',
    ar: 'انظر إلى أحدث إيصال أو فاتورة أو إشعار دائن. آخر رقم معروف هنا هو {name}، فأدخله إذا لم يُطبع شيء بعده.',
  },
  lastInvoiceUnknown: { en: 'Nobody knows the number', ar: 'الرقم غير معروف' },
  lastInvoiceGap: {
    en: 'The next invoices then leave a gap in the numbers, so that none is given twice.',
    ar: 'تُترك عندئذ فجوة في ترقيم الفواتير التالية حتى لا يتكرر أي رقم.',
  },
} satisfies Record<string, Label>
