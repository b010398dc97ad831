/** What the request boundary says of a failure that no service worded. */
export const failureMessages = {
  requestKeyInvalid: {
    en: 'The key of this request is not valid.',
    ar: 'مفتاح هذا الطلب غير صالح.',
  },
  recordedByAnother: {
    en: 'Another user has already recorded this. Look it up before you enter it again.',
    ar: 'سجّل مستخدم آخر هذه العملية من قبل. ابحث عنها قبل إدخالها من جديد.',
  },
  recordedOtherwise: {
    en: 'This was already recorded as it was first entered.',
    ar: 'سُجّلت هذه العملية من قبل كما أُدخلت أول مرة.',
  },
  amountTooLarge: {
    en: 'The amount is too large to be counted exactly. Check the quantity and the price.',
    ar: 'المبلغ أكبر من أن يُحسب بدقة. تحقق من الكمية والسعر.',
  },
  programmingError: {
    en: 'The application ran into an error of its own. Check whether your change was saved before you try again.',
    ar: 'حدث خطأ داخلي في التطبيق. تحقق مما إذا كان التغيير قد حُفظ قبل إعادة المحاولة.',
  },
  diskFull: {
    en: 'The disk is full, so this could not be saved. Delete files that nobody needs or move them to another disk, and try again.',
    ar: 'القرص ممتلئ، لذلك تعذر الحفظ. احذف الملفات التي لا تحتاج إليها أو انقلها إلى قرص آخر، ثم حاول من جديد.',
  },
  databaseDamaged: {
    en: "Part of the shop's data is damaged, so this did not work. Tell the owner, or whoever else may restore backups. What still works can go on.",
    ar: 'جزء من بيانات المحل تالف، لذلك تعذر تنفيذ العملية. أبلغ المالك أو من يحق له استعادة النسخ الاحتياطية. يمكن متابعة العمل فيما لا يزال يعمل.',
  },
  masterKeyUnreadable: {
    en: "The key of the shop's stored secrets no longer works on this computer. That happens when the password of its user was reset, or the data came from another computer. Restart the computer. If that does not help, an administrator finds the way on under Settings.",
    ar: 'لم يعد مفتاح البيانات السرية للمحل يعمل على هذا الجهاز. يحدث ذلك عند إعادة تعيين كلمة مرور مستخدم الجهاز أو نقل البيانات من جهاز آخر. أعد تشغيل الجهاز، وإن استمرت المشكلة فسيجد المسؤول الحل في صفحة الإعدادات.',
  },
  masterKeyMayOpen: {
    en: 'The key of the stored secrets may work again after a restart. Restart the computer first.',
    ar: 'قد يعمل مفتاح البيانات السرية من جديد بعد إعادة التشغيل. أعد تشغيل الجهاز أولًا.',
  },
  masterKeyNotKept: {
    en: 'This computer could not save a new key, so nothing was changed. Restart the computer and try again. If that does not help, ask whoever manages the computer.',
    ar: 'تعذّر حفظ مفتاح جديد على هذا الجهاز، ولم يتغير شيء. أعد تشغيل الجهاز ثم حاول من جديد، وإن استمرت المشكلة فتواصل مع المسؤول عن الجهاز.',
  },
  valueTaken: { en: 'That value is already in use.', ar: 'هذه القيمة مستخدمة بالفعل.' },
  stillReferenced: {
    en: 'This record is still referenced elsewhere. ({detail})',
    ar: 'ما زالت سجلات أخرى تستخدم هذا السجل. ({detail})',
  },
  databaseRefused: {
    en: 'The operation could not be completed. ({detail})',
    ar: 'تعذر إتمام العملية. ({detail})',
  },
} as const
