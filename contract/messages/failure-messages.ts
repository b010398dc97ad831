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
