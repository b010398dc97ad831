/** Why a document was not printed or saved. */
export const printingMessages = {
  companyMissing: { en: 'Company profile is not configured.', ar: 'لم تُضبط بيانات المنشأة.' },
  printSettingsMissing: { en: 'Print settings are not configured.', ar: 'لم تُضبط إعدادات الطباعة.' },
  taxIdWrong: {
    en: 'Without a VAT number, the tax ID stands on every invoice, so it must have 15 digits, the first and the last a 3.',
    ar: 'يظهر الرقم الضريبي في كل فاتورة، فيجب أن يتكون من 15 رقمًا، أولها وآخرها 3.',
  },
  printOnlyCompleted: { en: 'Only completed sales can be printed.', ar: 'لا تُطبع إلا المبيعات المكتملة.' },
  printBuyerVatMissing: {
    en: 'Tax invoice {detail} needs a valid VAT number of its buyer: 15 digits, starting and ending with 3. Correct it in the details of the customer.',
    ar: 'تحتاج الفاتورة الضريبية {detail} إلى رقم ضريبي صحيح للمشتري: 15 رقماً تبدأ بالرقم 3 وتنتهي به. صحّحه في بيانات العميل.',
  },
  noInvoicesMatch: {
    wording: 'ar',
    en: 'No invoices match the filters.',
    ar: 'لا توجد فواتير مطابقة للفلاتر.',
  },
  tooManyInvoices: {
    en: 'One PDF holds at most 1,000 invoices, and {detail} match the filters. Choose a shorter period.',
    ar: 'يتسع ملف PDF الواحد لـ 1,000 فاتورة، وعدد المطابق للفلاتر {detail}. اختر فترة أقصر.',
  },
  printNoBrowser: {
    en: 'Install Chromium, Chrome or Edge: documents are laid out with one of them.',
    ar: 'ثبّت Chromium أو Chrome أو Edge، فالمستندات تُجهَّز بأحدها.',
  },
  printNotLaidOut: {
    en: 'The document could not be laid out. Try again.',
    ar: 'تعذر تجهيز المستند. حاول مرة أخرى.',
  },
  printLayoutTooSlow: {
    en: 'Laying out the document took too long.',
    ar: 'استغرق تجهيز المستند وقتاً أطول من اللازم.',
  },
  printNoService: {
    en: 'The printing service of this machine is not running.',
    ar: 'خدمة الطباعة على هذا الجهاز لا تعمل.',
  },
  printerUnreachable: {
    en: 'The printer "{detail}" cannot be reached: the printing service of this machine is not running.',
    ar: 'تعذر الوصول إلى الطابعة «{detail}»: خدمة الطباعة على هذا الجهاز لا تعمل.',
  },
  printNoPrinters: {
    en: 'No printer is installed on this machine.',
    ar: 'لا توجد طابعة مثبتة على هذا الجهاز.',
  },
  printerMissing: {
    en: 'The printer "{detail}" was not found. Choose another one in the printer settings.',
    ar: 'لم يُعثر على الطابعة «{detail}». اختر طابعة أخرى من إعدادات الطابعة.',
  },
  printRefused: {
    en: 'The system did not take the print job: {detail}',
    ar: 'لم يقبل النظام مهمة الطباعة: {detail}',
  },
  printNoAnswer: {
    en: 'The printing service of this machine did not answer in time.',
    ar: 'لم تستجب خدمة الطباعة على هذا الجهاز في الوقت المحدد.',
  },
  printCancelled: { en: 'Printing was cancelled.', ar: 'أُلغيت الطباعة.' },
  archiveStopped: {
    en: 'The archive was stopped before it was complete. Export it again.',
    ar: 'توقف تصدير الأرشيف قبل اكتماله. صدّره مرة أخرى.',
  },
  desktopOnly: {
    en: 'Printers and file dialogs are available only in the desktop application.',
    ar: 'الطابعات ونوافذ حفظ الملفات متاحة في تطبيق سطح المكتب فقط.',
  },
} as const
