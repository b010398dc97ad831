/** Why no phone can connect. */
export const phoneMessages = {
  phonePortSetting: {
    en: 'Phones cannot connect: the setting POS_SYNC_PORT of this computer is no port number from 1 to 65535. Ask whoever installed the application to correct it.',
    ar: 'لا يمكن للجوالات الاتصال: الإعداد POS_SYNC_PORT على هذا الجهاز ليس رقم منفذ بين 1 و65535. اطلب ممن ثبّت التطبيق تصحيحه.',
  },
  phonePortInUse: {
    en: 'Phones cannot connect: another program on this computer uses port {detail}. Close it, or restart the computer, and try again.',
    ar: 'لا يمكن للجوالات الاتصال: يستخدم برنامج آخر على هذا الجهاز المنفذ {detail}. أغلقه أو أعد تشغيل الجهاز، ثم حاول مرة أخرى.',
  },
  phonePortClosed: {
    en: 'Phones cannot connect: this computer did not let the application open port {detail}. Restart the computer and try again.',
    ar: 'لا يمكن للجوالات الاتصال: لم يسمح هذا الجهاز للتطبيق بفتح المنفذ {detail}. أعد تشغيل الجهاز ثم حاول مرة أخرى.',
  },
  phonePairingUnreadable: {
    en: 'The phone pairing of this computer cannot be read at the moment. Sign out of the computer and in again with its password, then try again.',
    ar: 'تعذرت قراءة بيانات ربط الجوالات على هذا الجهاز حالياً. سجّل الخروج من الجهاز ثم ادخل إليه بكلمة مروره، وحاول مرة أخرى.',
  },
  phonePairingNotSaved: {
    en: 'The phone pairing could not be saved, so nothing was changed. Make sure that the disk has room and is not write-protected, and try again.',
    ar: 'تعذر حفظ بيانات ربط الجوالات، لذلك لم يتغير شيء. تأكد من وجود مساحة على القرص وأنه غير محمي من الكتابة، ثم حاول مرة أخرى.',
  },
} as const
