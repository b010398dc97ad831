/** What the schemas refuse; the screens' forms say it before anything is sent. */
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
  supplierName: {
    en: "A supplier's name has 1 to 120 characters.",
    ar: 'يتكون اسم المورد من حرف واحد إلى 120 حرفاً.',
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
  email: {
    en: 'An e-mail address has at most 254 characters.',
    ar: 'لا يزيد البريد الإلكتروني على 254 حرفاً.',
  },
  emailForm: { en: 'Invalid email address', ar: 'البريد الإلكتروني غير صحيح.' },
  companyName: {
    en: "The shop's display name has 1 to 120 characters.",
    ar: 'يتكون اسم العرض من حرف واحد إلى 120 حرفاً.',
  },
  paperWidth: {
    en: 'The thermal width is a whole number from 58 to 80 mm.',
    ar: 'العرض الحراري عدد صحيح من 58 إلى 80 مم.',
  },
  copies: { en: 'Print 1 to 5 copies.', ar: 'اطبع من نسخة واحدة إلى 5 نسخ.' },
  branchName: {
    en: 'A branch name has 1 to 120 characters.',
    ar: 'يتكون اسم الفرع من حرف واحد إلى 120 حرفاً.',
  },
  branchCode: {
    en: 'A branch code has 1 to 32 characters.',
    ar: 'يتكون رمز الفرع من رمز واحد إلى 32 رمزاً.',
  },
  currency: {
    en: 'The code and the symbol of the currency have 1 to 8 characters.',
    ar: 'يتكون كل من رمز العملة ورمزها المعروض من حرف واحد إلى 8 أحرف.',
  },
  taxRate: {
    en: 'The tax rate is a number from 0 to 100 in the digits 0 to 9, such as 15 or 15.5.',
    ar: 'نسبة الضريبة عدد من 0 إلى 100 بالأرقام من 0 إلى 9، مثل 15 أو 15.5.',
  },
  numberPrefix: {
    en: 'A prefix of document numbers has 1 to 16 characters.',
    ar: 'تتكون بادئة أرقام المستندات من حرف واحد إلى 16 حرفاً.',
  },
  currentPassword: { en: 'Enter your current password.', ar: 'أدخل كلمة المرور الحالية.' },
  cashAmountMissing: { en: 'Amount must not be zero', ar: 'أدخل مبلغاً غير الصفر.' },
  tooManyOptions: { en: 'A group has at most 100 options.', ar: 'لا تزيد خيارات المجموعة على 100 خيار.' },
  tooManyOptionGroups: {
    en: 'An item has at most 20 option groups.',
    ar: 'لا تزيد مجموعات خيارات الصنف على 20 مجموعة.',
  },
  countedQuantity: {
    en: 'A counted quantity is a whole number from 0 to 10,000,000.',
    ar: 'الكمية المعدودة عدد صحيح من 0 إلى 10,000,000.',
  },
  movedQuantity: {
    en: 'A quantity is a whole number from 1 to 1,000,000.',
    ar: 'الكمية عدد صحيح من 1 إلى 1,000,000.',
  },
  entryLines: { en: 'An entry has at most 100 lines.', ar: 'لا يزيد القيد على 100 سطر.' },
  invoiceFileName: {
    en: 'The name of the invoice file has at most 200 characters.',
    ar: 'لا يزيد اسم ملف الفاتورة على 200 حرف.',
  },
  dayMissing: { en: 'Enter the date.', ar: 'أدخل التاريخ.' },
  periodReversed: {
    en: 'From date must be before to date',
    ar: 'يجب ألا يكون تاريخ البداية بعد تاريخ النهاية.',
  },
  buildingNumber: { en: 'Building number must be 4 digits', ar: 'رقم المبنى 4 أرقام' },
  postalCode: { en: 'Postal code must be 5 digits', ar: 'الرمز البريدي 5 أرقام' },
  search: { en: 'Search for at most 120 characters.', ar: 'ابحث بما لا يزيد على 120 حرفاً.' },
  textTooLong: {
    en: 'A text is too long: it may have at most {detail} characters.',
    ar: 'أحد النصوص طويل جداً: الحد الأقصى لعدد أحرفه {detail}.',
  },
  textTooShort: {
    en: 'A text is missing or too short: it needs {detail} or more characters.',
    ar: 'أحد النصوص ناقص أو قصير جداً: الحد الأدنى لعدد أحرفه {detail}.',
  },
  textForm: {
    en: 'A text has characters or a form that its field does not take.',
    ar: 'يحتوي أحد النصوص على رموز أو صيغة لا يقبلها حقله.',
  },
  numberTooLarge: {
    en: 'A number is too large: it may be at most {detail}.',
    ar: 'أحد الأرقام كبير جداً: الحد الأقصى {detail}.',
  },
  numberTooSmall: {
    en: 'A number is too small: it must be at least {detail}.',
    ar: 'أحد الأرقام صغير جداً: الحد الأدنى {detail}.',
  },
  numberNotAbove: {
    en: 'A number is too small: it must be above {detail}.',
    ar: 'أحد الأرقام صغير جداً: يجب أن يكون أكبر من {detail}.',
  },
  wholeNumber: {
    en: 'A number must be whole, without a fraction.',
    ar: 'يجب أن يكون أحد الأرقام عدداً صحيحاً بلا كسور.',
  },
  listTooLong: {
    en: 'A list is too long: it may have at most {detail} entries.',
    ar: 'إحدى القوائم طويلة جداً: الحد الأقصى لعدد عناصرها {detail}.',
  },
  listTooShort: {
    en: 'A list is too short: it needs {detail} or more entries.',
    ar: 'إحدى القوائم قصيرة جداً: الحد الأدنى لعدد عناصرها {detail}.',
  },
  maxBelowMinStock: {
    en: 'Maximum stock must be greater than or equal to minimum stock.',
    ar: 'يجب ألا يقل أقصى مخزون عن أدنى مخزون.',
  },
  openingStockWithoutExpiry: {
    en: 'Expiry date is required when tracking expiry with initial stock.',
    ar: 'تاريخ الانتهاء مطلوب عند تتبع الصلاحية مع مخزون افتتاحي.',
  },
  severalPrimaryBarcodes: {
    en: 'Only one barcode can be marked as primary.',
    ar: 'لا يمكن أن يكون للمنتج أكثر من باركود أساسي.',
  },
  barcodeRepeated: {
    en: 'Duplicate barcodes are not allowed on the same product.',
    ar: 'لا يتكرر الباركود في المنتج نفسه.',
  },
  priceLevelRepeated: {
    en: 'Duplicate price level keys are not allowed.',
    ar: 'لا يتكرر مفتاح مستوى السعر.',
  },
  supplierMissing: { en: 'Select or enter a supplier.', ar: 'اختر المورد أو أدخله.' },
  vatNumber: {
    en: 'VAT number must be 15 digits starting and ending with 3',
    ar: 'الرقم الضريبي 15 رقماً يبدأ وينتهي بـ 3',
  },
} as const
