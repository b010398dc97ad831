/** Why a shop can't move to the hosting, or can't be opened there. */
export const hostingMessages = {
  managerNeeded: {
    wording: 'ar',
    en: 'Only a manager of the shop can do this.',
    ar: 'يلزم حساب مدير المحل.',
  },
  deviceNotReady: {
    wording: 'ar',
    en: 'Before the move, the device must be activated and its secure storage available.',
    ar: 'يلزم تفعيل الجهاز وتوفر التخزين الآمن قبل النقل.',
  },
  moveUnderWay: {
    wording: 'ar',
    en: 'The move is already under way. Open the application again to finish it.',
    ar: 'النقل جارٍ بالفعل. افتح البرنامج مجددًا للإكمال.',
  },
  noHosting: {
    wording: 'ar',
    en: 'The move could not be completed. Contact support.',
    ar: 'تعذر إتمام النقل. تواصل مع الدعم.',
  },
  tooLarge: {
    wording: 'ar',
    en: 'The shop has too much data to move without the help of support. The local copy was kept.',
    ar: 'حجم البيانات يحتاج نقلًا بإشراف الدعم؛ احتُفظ بالنسخة المحلية.',
  },
  notCopied: {
    wording: 'ar',
    en: "The shop's database could not be copied for the move ({detail}).",
    ar: 'تعذر نسخ قاعدة بيانات المحل للنقل ({detail}).',
  },
  notCompleted: {
    wording: 'ar',
    en: 'The move could not be completed ({detail}). Open the application again to retry, or contact support. The shop does not go on locally.',
    ar: 'تعذر إتمام النقل ({detail}). أعد فتح البرنامج للمحاولة، أو تواصل مع الدعم. لم تُستأنف الكتابة المحلية.',
  },
  invoiceKeysUnreadable: {
    wording: 'ar',
    en: 'The data of a ZATCA device could not be decrypted. The move was stopped to protect the chain of invoices.',
    ar: 'تعذر فك بيانات جهاز ZATCA؛ أوقف النقل لحماية سلسلة الفواتير.',
  },
  registrationUnreadable: {
    wording: 'ar',
    en: "The device's registration could not be read. Your local data were not deleted.",
    ar: 'تعذر قراءة تسجيل الجهاز؛ لم تُحذف بياناتك المحلية.',
  },
  storageLocked: {
    wording: 'ar',
    en: "This device's secure storage could not be opened, so the move is not complete. Unlock the system's password store, then open the application again. Your local data were not deleted.",
    ar: 'تعذر فتح التخزين الآمن لهذا الجهاز، فلم يكتمل النقل. افتح قفل مخزن كلمات المرور في النظام ثم افتح البرنامج مجددًا. لم تُحذف بياناتك المحلية.',
  },
  moveFileDamaged: {
    wording: 'ar',
    en: 'The file {detail} is damaged, so the move cannot be completed. Contact support. If it confirms that your data did not reach the cloud, delete this file and open the application again. Your local data were not deleted.',
    ar: 'الملف {detail} تالف، فلا يمكن إتمام النقل. تواصل مع الدعم، فإن أكّد أن بياناتك لم تصل إلى السحابة فاحذف هذا الملف وافتح البرنامج مجددًا. لم تُحذف بياناتك المحلية.',
  },
  workspaceFileUnreadable: {
    wording: 'ar',
    en: 'The hosted shop could not be opened: the file {detail} is damaged or cannot be read. Contact support.',
    ar: 'تعذر فتح المساحة السحابية: الملف {detail} تالف أو لا يمكن قراءته. تواصل مع الدعم.',
  },
  workspaceAddress: {
    en: 'Use the HTTPS workspace address supplied by KOLVENPOS.',
    ar: 'استخدم عنوان المساحة السحابية الذي زوّدك به KOLVENPOS، ويبدأ بـ https.',
  },
} as const
