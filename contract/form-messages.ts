/** The validation messages of the forms. The schemas use the English text; the screens know both. */
export const formMessages = {
  username: {
    en: 'A username has 3 to 64 characters.',
    ar: 'يتكون اسم المستخدم من 3 إلى 64 حرفاً.',
  },
  usernameSigns: {
    en: 'Use letters, numbers, dots, underscores, or hyphens.',
    ar: 'استخدم الحروف والأرقام والنقاط والشرطات فقط.',
  },
  displayName: {
    en: 'A display name has 2 to 120 characters.',
    ar: 'يتكون الاسم المعروض من حرفين إلى 120 حرفاً.',
  },
  password: {
    en: 'A password has 8 to 128 characters.',
    ar: 'تتكون كلمة المرور من 8 إلى 128 حرفاً.',
  },
  passwordsMismatch: { en: 'Passwords do not match.', ar: 'كلمتا المرور غير متطابقتين.' },
  roles: { en: 'Choose 1 to 20 roles.', ar: 'اختر من دور واحد إلى 20 دوراً.' },
  roleKey: {
    en: 'A role key has 2 to 64 characters: small letters a to z, digits, dots, underscores and hyphens.',
    ar: 'يتكون مفتاح الدور من 2 إلى 64 رمزاً: حروف إنجليزية صغيرة وأرقام ونقاط وشرطات.',
  },
  roleName: { en: 'A role name has 2 to 80 characters.', ar: 'يتكون اسم الدور من حرفين إلى 80 حرفاً.' },
  roleDescription: {
    en: 'The details have 2 to 240 characters.',
    ar: 'تتكون التفاصيل من حرفين إلى 240 حرفاً.',
  },
  name: { en: 'A name has 1 to 200 characters.', ar: 'يتكون الاسم من حرف واحد إلى 200 حرف.' },
  customerName: {
    en: "A customer's name has 1 to 120 characters.",
    ar: 'يتكون اسم العميل من حرف واحد إلى 120 حرفاً.',
  },
  paymentNotPositive: {
    en: 'Payment amount must be greater than zero.',
    ar: 'يجب أن يكون مبلغ الدفعة أكبر من صفر.',
  },
  paymentAboveBalance: {
    en: 'Payment amount exceeds customer balance.',
    ar: 'مبلغ الدفعة أكبر من رصيد العميل.',
  },
  sku: {
    en: 'A SKU has 1 to 64 characters: letters a to z, digits, dots, underscores and hyphens.',
    ar: 'يتكون رمز المنتج من رمز واحد إلى 64 رمزاً: حروف إنجليزية وأرقام ونقاط وشرطات.',
  },
  scannedCode: { en: 'A barcode has 3 to 64 characters.', ar: 'يتكون الباركود من 3 إلى 64 رمزاً.' },
  barcode: {
    en: 'A barcode has 3 to 64 characters: letters a to z, digits and hyphens.',
    ar: 'يتكون الباركود من 3 إلى 64 رمزاً: حروف إنجليزية وأرقام وشرطات.',
  },
  unitSymbol: {
    en: 'A unit symbol has 1 to 16 characters: letters a to z, digits, %, dots, slashes and hyphens.',
    ar: 'يتكون رمز الوحدة من رمز واحد إلى 16 رمزاً: حروف إنجليزية وأرقام و% ونقاط وشرطات.',
  },
  unreadableFile: { en: 'Could not read file.', ar: 'تعذرت قراءة الملف.' },
  fileTooLarge: { en: 'The file is too large.', ar: 'الملف كبير جداً.' },
  unpacksTooLarge: {
    en: 'The workbook holds more than 500 MB when unpacked. Split it into smaller files and try again.',
    ar: 'يتجاوز حجم المصنف 500 ميغابايت بعد فك ضغطه. قسّمه إلى ملفات أصغر ثم حاول مرة أخرى.',
  },
  tooManyRows: {
    en: 'The file has more than 1,000,000 rows. Split it into smaller files and try again.',
    ar: 'يحتوي الملف على أكثر من مليون صف. قسّمه إلى ملفات أصغر ثم حاول مرة أخرى.',
  },
  tooManyColumns: {
    en: 'The file has more than 500 columns. Delete those that are not needed and try again.',
    ar: 'يحتوي الملف على أكثر من 500 عمود. احذف الأعمدة غير اللازمة ثم حاول مرة أخرى.',
  },
  cellTooLong: {
    en: 'A cell of the file has more than 32,767 characters. Shorten it and try again.',
    ar: 'تحتوي إحدى خلايا الملف على أكثر من 32,767 حرفاً. اختصرها ثم حاول مرة أخرى.',
  },
  fileNeedsTooMuchMemory: {
    en: 'The file needs too much memory. Try again with fewer rows, or as a CSV file.',
    ar: 'يحتاج الملف إلى ذاكرة أكبر من المسموح. حاول مرة أخرى بصفوف أقل أو بصيغة CSV.',
  },
  fileTooSlow: {
    en: 'The file takes too long to process. Try again with fewer rows, or as a CSV file.',
    ar: 'تستغرق معالجة الملف وقتاً أطول من المسموح. حاول مرة أخرى بصفوف أقل أو بصيغة CSV.',
  },
  importWithoutHeaders: {
    en: 'The import file did not contain any headers.',
    ar: 'لا يحتوي ملف الاستيراد على عناوين للأعمدة.',
  },
  importWithoutRows: { en: 'No import rows were found.', ar: 'لا توجد صفوف للاستيراد.' },
  unreadableWorkbook: {
    en: 'This file is not a readable workbook. Save it as .xlsx or .csv and try again.',
    ar: 'هذا الملف ليس مصنفاً قابلاً للقراءة. احفظه بصيغة ‎.xlsx أو ‎.csv ثم حاول مرة أخرى.',
  },
  foreignCsv: {
    en: 'The file is not in UTF-8. Save it as "CSV UTF-8" or .xlsx and try again.',
    ar: 'الملف ليس بترميز UTF-8. احفظه بصيغة "CSV UTF-8" أو ‎.xlsx ثم حاول مرة أخرى.',
  },
  protectedWorkbook: {
    en: 'The workbook is protected. Save it without a password and try again.',
    ar: 'المصنف محمي بكلمة مرور. احفظه بدونها ثم حاول مرة أخرى.',
  },
  amountTooLarge: {
    en: 'The amount is too large to be counted exactly. Check the quantity and the price.',
    ar: 'المبلغ أكبر من أن يُحسب بدقة. تحقق من الكمية والسعر.',
  },
  refundAboveBalance: {
    en: "The refund exceeds the customer's balance. Refund it in cash or by card.",
    ar: 'المبلغ المردود أكبر من رصيد العميل. رُدّه نقداً أو بالبطاقة.',
  },
  programmingError: {
    en: 'The application ran into an error of its own. Check whether your change was saved before you try again.',
    ar: 'حدث خطأ داخلي في التطبيق. تحقق مما إذا كان التغيير قد حُفظ قبل إعادة المحاولة.',
  },
  email: {
    en: 'An e-mail address has at most 254 characters.',
    ar: 'لا يزيد البريد الإلكتروني على 254 حرفاً.',
  },
  creditLimit: {
    en: 'Customer credit limit would be exceeded.',
    ar: 'سيتجاوز العميل حده الائتماني بهذا البيع.',
  },
  creditWithoutCustomer: { en: 'Credit sales require a customer.', ar: 'البيع الآجل يتطلب عميلاً.' },
  productsUnavailable: { en: 'One or more products are unavailable.', ar: 'منتج أو أكثر غير متاح.' },
  supplyItemSold: { en: 'A supply item cannot be sold.', ar: 'لا يمكن بيع صنف من المستلزمات.' },
  discountForbidden: {
    en: 'You do not have permission to apply discounts.',
    ar: 'ليست لديك صلاحية منح الخصومات.',
  },
  saleWithoutShift: {
    en: 'An active shift is required before performing sales.',
    ar: 'ابدأ وردية قبل إتمام المبيعات.',
  },
  search: { en: 'Search for at most 120 characters.', ar: 'ابحث بما لا يزيد على 120 حرفاً.' },
} as const
