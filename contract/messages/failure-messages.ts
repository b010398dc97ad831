/** What the request boundary says of a failure that no service worded. */
export const failureMessages = {
  amountTooLarge: {
    en: 'The amount is too large to be counted exactly. Check the quantity and the price.',
    ar: 'المبلغ أكبر من أن يُحسب بدقة. تحقق من الكمية والسعر.',
  },
  programmingError: {
    en: 'The application ran into an error of its own. Check whether your change was saved before you try again.',
    ar: 'حدث خطأ داخلي في التطبيق. تحقق مما إذا كان التغيير قد حُفظ قبل إعادة المحاولة.',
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
