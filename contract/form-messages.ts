/*
 * Keeps each message as an English and an Arabic text under one key, and finds the Arabic again
 * when only the finished English sentence is at hand. `withDetail` fills the `{detail}` place of a
 * text; `arabicIn` goes the other way, recognising a filled sentence, cutting its detail out and
 * putting it into the Arabic. The English wording thus serves as the lookup key, and both
 * languages of an entry must be edited together. `as const` keeps the texts as literal types, from
 * which a function such as `refusal` can tell at compile time whether a detail is needed.
 */
import { authErrors } from './auth-errors.ts'

/** The refusals of forms and services. Schemas and services use the English text; the screens know both. */
export const formMessages = {
  forbidden: authErrors.AUTH_FORBIDDEN,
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
  tableTooLongForPdf: {
    en: 'The table is too long for one PDF. Export it to Excel, or choose fewer rows.',
    ar: 'الجدول أطول من أن يتسع له ملف PDF واحد. صدّره إلى Excel أو اختر صفوفاً أقل.',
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
  wrongPassword: { en: 'Current password is incorrect.', ar: 'كلمة المرور الحالية غير صحيحة.' },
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
  shiftOpen: { en: 'You already have an open shift.', ar: 'لديك وردية مفتوحة بالفعل.' },
  shiftNotOpen: { en: 'An open shift is required to close.', ar: 'هذه الوردية منتهية بالفعل.' },
  shiftOfAnother: { en: 'You can only close your own shift.', ar: 'لا يمكنك إنهاء وردية مستخدم آخر.' },
  shiftNotFound: { en: 'The requested shift was not found.', ar: 'الوردية المطلوبة غير موجودة.' },
  drawerOpen: { en: 'A cash session is already open.', ar: 'توجد جلسة صندوق مفتوحة بالفعل.' },
  drawerNotOpen: {
    en: 'An open cash session is required for this action.',
    ar: 'جلسة الصندوق هذه مغلقة. افتح جلسة جديدة أولاً.',
  },
  drawerSessionNotFound: {
    en: 'The requested cash session was not found.',
    ar: 'جلسة الصندوق المطلوبة غير موجودة.',
  },
  cashAmountMissing: { en: 'Amount must not be zero', ar: 'أدخل مبلغاً غير الصفر.' },
  cashAmountZero: { en: 'Transaction amount must not be zero.', ar: 'أدخل مبلغاً لا يقل عن هللة واحدة.' },
  cashAmountNegative: {
    en: 'Transaction amount must be greater than zero.',
    ar: 'يجب أن يكون مبلغ المعاملة أكبر من صفر.',
  },
  paymentBelowTotal: {
    en: 'Payment amount is less than the sale total.',
    ar: 'مبلغ الدفع أقل من إجمالي البيع.',
  },
  standardWithoutVatNumber: {
    en: 'Standard tax invoices require a valid buyer VAT number (15 digits starting and ending with 3).',
    ar: 'الفاتورة الضريبية تتطلب رقماً ضريبياً صالحاً للمشتري (15 رقماً يبدأ وينتهي بـ 3).',
  },
  vatChangeForbidden: {
    en: 'You do not have permission to change the VAT of a line.',
    ar: 'ليست لديك صلاحية تغيير ضريبة السطر.',
  },
  modifiersUnavailable: { en: 'One or more modifiers are unavailable.', ar: 'إضافة أو أكثر غير متاحة.' },
  tooManyOptions: { en: 'A group has at most 100 options.', ar: 'لا تزيد خيارات المجموعة على 100 خيار.' },
  tooManyOptionGroups: {
    en: 'An item has at most 20 option groups.',
    ar: 'لا تزيد مجموعات خيارات الصنف على 20 مجموعة.',
  },
  saleNotFound: { en: 'The requested sale was not found.', ar: 'الفاتورة المطلوبة غير موجودة.' },
  ticketNotResumable: { en: 'Suspended sale could not be resumed.', ar: 'تعذر استئناف الفاتورة المعلقة.' },
  ticketNotCancellable: {
    en: 'Only suspended sales can be cancelled.',
    ar: 'لا يمكن إلغاء إلا الفواتير المعلقة.',
  },
  orderAlreadyInvoiced: {
    en: 'Order already invoiced or cancelled.',
    ar: 'الطلب مفوتر أو ملغي.',
  },
  onlineOrderNotHere: {
    en: "The ordering platform doesn't hand its orders over to this register. Enter the items by hand.",
    ar: 'لا تُسلّم منصة الطلبات طلباتها إلى هذا الكاشير. أدخل الأصناف يدوياً.',
  },
  onlineOrderNeedsReview: {
    en: 'This order must be checked on the ordering platform before it is paid.',
    ar: 'يجب مراجعة هذا الطلب على منصة الطلبات قبل تحصيله.',
  },
  onlineOrderCancelled: { en: 'This order was cancelled.', ar: 'أُلغي هذا الطلب.' },
  onlineOrderPaid: { en: 'This order is already paid.', ar: 'هذا الطلب مدفوع بالفعل.' },
  onlineOrderTaken: {
    en: 'Another device is handling this order.',
    ar: 'يعالج جهاز آخر هذا الطلب.',
  },
  orderingPlatformUnreachable: {
    en: "The ordering platform can't be reached. Try again in a moment.",
    ar: 'تعذر الوصول إلى منصة الطلبات. حاول مرة أخرى بعد قليل.',
  },
  platformOrderId: { en: 'Invalid platform order id.', ar: 'رقم طلب المنصة غير صالح.' },
  platformOrderEmpty: { en: 'The platform order has no items.', ar: 'طلب المنصة بلا أصناف.' },
  platformUserDisabled: {
    en: 'The online-platform user is disabled: re-enable it so platform sales can be recorded.',
    ar: 'المستخدم online-platform معطّل: أعد تفعيله لتسجيل مبيعات المنصة.',
  },
  returnWithoutSale: {
    en: 'Returns can only be created from completed sales.',
    ar: 'لا يُنشأ المرتجع إلا من فاتورة بيع مكتملة.',
  },
  refundNotPositive: {
    en: 'Refund amount must be greater than zero.',
    ar: 'يجب أن يكون المبلغ المردود أكبر من صفر.',
  },
  refundAboveTotal: {
    en: 'Refund amount exceeds the return total.',
    ar: 'المبلغ المردود أكبر من إجمالي المرتجع.',
  },
  refundWithoutAccount: {
    en: 'Credit refunds require a credit sale with a customer.',
    ar: 'الرد إلى الحساب يتطلب بيعاً آجلاً لعميل.',
  },
  returnLineNotSold: {
    en: 'Return line must reference the original sale.',
    ar: 'يجب أن يكون الصنف المرتجع من أصناف الفاتورة الأصلية.',
  },
  debitNoteWithoutSale: {
    en: 'Debit notes can only be issued on completed sales.',
    ar: 'لا يصدر الإشعار المدين إلا على فاتورة بيع مكتملة.',
  },
  debitNoteWithoutCustomer: {
    en: 'A debit note on account needs the customer of the original invoice.',
    ar: 'الإشعار المدين على الحساب يتطلب عميلاً في الفاتورة الأصلية.',
  },
  debitLineNotSold: {
    en: 'Debit note line must reference the original sale.',
    ar: 'يجب أن يكون صنف الإشعار المدين من أصناف الفاتورة الأصلية.',
  },
  debitNotPositive: {
    en: 'Debit note amount must be greater than zero.',
    ar: 'يجب أن يكون مبلغ الإشعار المدين أكبر من صفر.',
  },
  countedQuantity: {
    en: 'A counted quantity is a whole number from 0 to 10,000,000.',
    ar: 'الكمية المعدودة عدد صحيح من 0 إلى 10,000,000.',
  },
  movedQuantity: {
    en: 'A quantity is a whole number from 1 to 1,000,000.',
    ar: 'الكمية عدد صحيح من 1 إلى 1,000,000.',
  },
  stockShortToIssue: {
    en: 'Insufficient stock to issue.',
    ar: 'المخزون لا يكفي لصرف هذه الكمية.',
  },
  stockShortToWriteOff: {
    en: 'Insufficient stock to write off.',
    ar: 'المخزون لا يكفي لإتلاف هذه الكمية.',
  },
  stockShortToReturn: {
    en: 'Insufficient stock to return {detail}.',
    ar: 'المخزون لا يكفي لإرجاع {detail}.',
  },
  stockUnchanged: {
    en: 'Counted quantity matches current stock.',
    ar: 'الكمية المعدودة تطابق المخزون الحالي.',
  },
  stocktakeNotFound: { en: 'The requested stocktake was not found.', ar: 'الجرد المطلوب غير موجود.' },
  // the detail says in English what was tried, so the Arabic does without it
  stocktakeClosed: {
    en: 'Only open stocktakes can be {detail}.',
    ar: 'هذا الجرد مكتمل أو ملغى، ولا يمكن تغييره.',
  },
  stocktakeUncounted: {
    en: 'All stocktake lines must be counted before completion.',
    ar: 'يجب عدّ جميع بنود الجرد قبل إتمامه.',
  },
  notInStocktake: { en: 'Product is not part of this stocktake.', ar: 'هذا المنتج ليس ضمن هذا الجرد.' },
  orderNotFound: { en: 'The requested order was not found.', ar: 'الطلب غير موجود.' },
  // the detail names two statuses in English, so the Arabic does without it
  orderMoveRefused: {
    en: 'Cannot move order from {detail}.',
    ar: 'لا يمكن نقل الطلب من حالته الحالية إلى هذه الحالة. ربما نُقل من شاشة أخرى.',
  },
  skuTaken: { en: 'That SKU is already in use.', ar: 'رمز المنتج مستخدم لمنتج آخر.' },
  barcodeTaken: {
    en: 'Barcode {detail} is already assigned to another product.',
    ar: 'الباركود {detail} مستخدم لمنتج آخر.',
  },
  productNotFound: { en: 'The requested product was not found.', ar: 'المنتج غير موجود.' },
  // the detail says in English what has the name, so the Arabic does without it
  nameTaken: { en: 'That {detail} name is already in use.', ar: 'هذا الاسم مستخدم بالفعل.' },
  unitSymbolTaken: { en: 'That unit symbol is already in use.', ar: 'رمز الوحدة مستخدم لوحدة أخرى.' },
  selectedCategoryNotFound: {
    en: 'The selected category was not found.',
    ar: 'الفئة المختارة غير موجودة أو معطلة.',
  },
  selectedBrandNotFound: {
    en: 'The selected brand was not found.',
    ar: 'العلامة التجارية المختارة غير موجودة أو معطلة.',
  },
  batchStockShort: {
    en: 'Insufficient batch stock for this operation.',
    ar: 'لا تكفي الكمية المتوفرة بهذه الحالة لإتمام العملية.',
  },
  selectedUnitNotFound: {
    en: 'The selected unit was not found.',
    ar: 'الوحدة المختارة غير موجودة أو معطلة.',
  },
  selectedTableNotFound: { en: 'The selected table was not found.', ar: 'الطاولة المختارة غير موجودة.' },
  selectedAreaNotFound: { en: 'The selected area was not found.', ar: 'المنطقة المختارة غير موجودة.' },
  tableCodeTaken: { en: 'That table code is already in use.', ar: 'رمز الطاولة مستخدم لطاولة أخرى.' },
  customerNotFound: { en: 'The requested customer was not found.', ar: 'العميل المطلوب غير موجود.' },
  supplierNotFound: { en: 'The requested supplier was not found.', ar: 'المورد المطلوب غير موجود.' },
  selectedSupplierNotFound: {
    en: 'The selected supplier was not found.',
    ar: 'المورد المختار غير موجود أو موقوف.',
  },
  purchaseNotFound: { en: 'The requested purchase was not found.', ar: 'فاتورة المشتريات غير موجودة.' },
  purchaseWithoutUser: {
    en: 'Create a user account and sign in before you record purchases or their returns.',
    ar: 'أنشئ حساب مستخدم وسجّل الدخول قبل تسجيل المشتريات أو مرتجعاتها.',
  },
  purchaseWithOptions: {
    en: 'A purchase line cannot have modifier options.',
    ar: 'لا تُضاف خيارات إلى بند فاتورة المشتريات.',
  },
  paymentAbovePurchase: {
    en: 'Payment amount exceeds the purchase total.',
    ar: 'مبلغ الدفع أكبر من إجمالي فاتورة المشتريات.',
  },
  returnWithoutPurchase: {
    en: 'Returns can only be created from completed purchases.',
    ar: 'لا يُنشأ المرتجع إلا من فاتورة مشتريات مكتملة.',
  },
  returnLineNotBought: {
    en: 'Return line must reference the original purchase.',
    ar: 'يجب أن يكون الصنف المرتجع من أصناف فاتورة المشتريات الأصلية.',
  },
  returnAboveBought: {
    en: 'Return quantity exceeds the remaining purchased quantity.',
    ar: 'الكمية المرتجعة أكبر من الكمية المتبقية من المشتريات.',
  },
  returnsNeedReview: {
    en: 'Previous purchase returns need accounting review before another return.',
    ar: 'تحتاج مرتجعات هذه الفاتورة السابقة إلى مراجعة محاسبية قبل إنشاء مرتجع آخر.',
  },
  customerSaleNotFound: {
    en: 'The selected sale was not found for this customer.',
    ar: 'الفاتورة المختارة ليست من فواتير هذا العميل.',
  },
  priceMismatch: {
    en: 'Submitted price for {detail} does not match the catalog price.',
    ar: 'سعر {detail} في الفاتورة لا يطابق سعره الحالي. احذف السطر ثم أضف المنتج من جديد.',
  },
  cashierInvalid: {
    en: 'Cashier session is no longer valid (cashier={detail}). Please log out and log in again.',
    ar: 'جلسة الكاشير لم تعد صالحة ({detail}). سجّل الخروج ثم ادخل من جديد.',
  },
  returnAboveSold: {
    en: 'Return quantity exceeds remaining quantity for {detail}.',
    ar: 'الكمية المرتجعة أكبر من الكمية المتبقية من {detail}.',
  },
  saleNotSaved: { en: 'Sale could not be saved {detail}', ar: 'تعذر حفظ البيع {detail}' },
  entryLines: { en: 'An entry has at most 100 lines.', ar: 'لا يزيد القيد على 100 سطر.' },
  invoiceFileName: {
    en: 'The name of the invoice file has at most 200 characters.',
    ar: 'لا يزيد اسم ملف الفاتورة على 200 حرف.',
  },
  dayMissing: {
    en: 'Enter the date, with a year of four digits.',
    ar: 'أدخل التاريخ بسنة من أربعة أرقام.',
  },
  periodReversed: {
    en: 'From date must be before to date',
    ar: 'يجب ألا يكون تاريخ البداية بعد تاريخ النهاية.',
  },
  reportTimedOut: {
    en: 'Report loading timed out — retry with the run button',
    ar: 'انتهت مهلة تحميل التقرير — أعد المحاولة بزر التشغيل',
  },
  buildingNumber: { en: 'Building number must be 4 digits', ar: 'رقم المبنى 4 أرقام' },
  postalCode: { en: 'Postal code must be 5 digits', ar: 'الرمز البريدي 5 أرقام' },
  buyerChangeForbidden: {
    en: "You do not have permission to change a customer's details. Choose the customer again, or ask a manager.",
    ar: 'ليست لديك صلاحية تعديل بيانات العميل. اختر العميل من جديد أو اطلب ذلك من المدير.',
  },
  noDialogProgram: {
    en: 'This machine has no program for dialogs. Install zenity and try again.',
    ar: 'لا يوجد على هذا الجهاز برنامج لنوافذ الحوار. ثبّت zenity ثم حاول مرة أخرى.',
  },
  noDisplay: {
    en: 'There is no display to show the dialog on.',
    ar: 'لا توجد شاشة لعرض نافذة الحوار عليها.',
  },
  dialogFailed: { en: 'The system could not show the dialog.', ar: 'تعذر على النظام عرض نافذة الحوار.' },
  search: { en: 'Search for at most 120 characters.', ar: 'ابحث بما لا يزيد على 120 حرفاً.' },
  companyMissing: { en: 'Company profile is not configured.', ar: 'لم تُضبط بيانات المنشأة.' },
  printSettingsMissing: { en: 'Print settings are not configured.', ar: 'لم تُضبط إعدادات الطباعة.' },
  printOnlyCompleted: { en: 'Only completed sales can be printed.', ar: 'لا تُطبع إلا المبيعات المكتملة.' },
  printBuyerVatMissing: {
    en: 'Tax invoice {detail} needs a valid VAT number of its buyer: 15 digits, starting and ending with 3. Correct it in the details of the customer.',
    ar: 'تحتاج الفاتورة الضريبية {detail} إلى رقم ضريبي صحيح للمشتري: 15 رقماً تبدأ بالرقم 3 وتنتهي به. صحّحه في بيانات العميل.',
  },
  noInvoicesMatch: { en: 'No invoices match the filters.', ar: 'لا توجد فواتير مطابقة للفلاتر.' },
  tooManyInvoices: {
    en: 'One PDF holds at most 1,000 invoices, and {detail} match the filters. Choose a shorter period.',
    ar: 'يتسع ملف PDF الواحد لـ 1,000 فاتورة، وعدد المطابق للفلاتر {detail}. اختر فترة أقصر.',
  },
  printFailed: { en: 'Print job failed', ar: 'فشلت مهمة الطباعة.' },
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
  fileDiskFull: {
    en: 'There is no room on the disk for {detail}.',
    ar: 'لا توجد مساحة كافية على القرص للملف {detail}.',
  },
  fileNotWritable: {
    en: 'Could not save {detail}. It is open in another program, or its folder is write-protected.',
    ar: 'تعذر حفظ {detail}. الملف مفتوح في برنامج آخر أو مجلده محمي من الكتابة.',
  },
  fileFolderMissing: {
    en: 'Could not save {detail}. Its folder does not exist.',
    ar: 'تعذر حفظ {detail}. مجلده غير موجود.',
  },
  fileNotWritten: { en: 'The file could not be written: {detail}', ar: 'تعذرت كتابة الملف: {detail}' },
  backupUnknown: {
    en: 'The requested backup was not found.',
    ar: 'النسخة الاحتياطية المطلوبة غير موجودة.',
  },
  backupPassed: {
    en: 'Backup file passed checksum and SQLite validation.',
    ar: 'ملف النسخة الاحتياطية سليم.',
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
  backupOfAnother: {
    en: 'This file is a database, but not one of this application.',
    ar: 'هذا الملف قاعدة بيانات، لكنها لا تخص هذا التطبيق.',
  },
  restoreNotConfirmed: {
    en: 'Type RESTORE to confirm database restore.',
    ar: 'اكتب RESTORE لتأكيد استعادة قاعدة البيانات.',
  },
  restoreNotStarted: {
    en: 'The safety copy of the current database could not be verified, so the restore was not started. Nothing was changed.',
    ar: 'تعذر التحقق من نسخة الأمان لقاعدة البيانات الحالية، لذلك لم تبدأ الاستعادة. لم يتغير شيء.',
  },
  restoreFailed: {
    en: 'Restore failed while replacing the database. The previous database was put back. Restart the application.',
    ar: 'فشلت الاستعادة أثناء استبدال قاعدة البيانات، وأُعيدت قاعدة البيانات السابقة. أعد تشغيل التطبيق.',
  },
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
  assistantOff: { en: 'AI is not enabled in settings', ar: 'المساعد الذكي غير مفعّل في الإعدادات' },
  assistantWithoutKey: {
    en: 'AI client not configured (missing API key)',
    ar: 'لم يُضبط المساعد الذكي بعد (مفتاح API غير موجود)',
  },
  assistantKeyRefused: {
    en: 'Authentication failed: Invalid API key',
    ar: 'فشل التحقق: مفتاح API غير صحيح',
  },
  assistantUnreachable: {
    en: 'Cannot connect to OmniRoute. Ensure it is running.',
    ar: 'تعذر الاتصال بخدمة OmniRoute. تأكد من أنها تعمل.',
  },
  assistantTimeout: { en: 'Request timed out', ar: 'انتهت مهلة الطلب' },
  assistantModelUnknown: {
    en: 'Model "{detail}" not found or invalid',
    ar: 'النموذج «{detail}» غير موجود أو غير صالح',
  },
  assistantNoAnswer: {
    en: 'No completion returned from AI provider',
    ar: 'لم يُرجع مزود الذكاء الاصطناعي أي إجابة',
  },
  assistantFailed: { en: 'Unknown AI request error', ar: 'خطأ غير معروف في طلب المساعد الذكي' },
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
} as const

/**
 * Must be spelled exactly as in the texts above and in the type `AboutOf`, which looks for the
 * same characters. `withDetail` splits at it and joins with the detail, so each place in a text is
 * filled and a text without one comes back unchanged. Splitting also takes the detail literally: a
 * printer name with `$&` in it stays as it is, where `String.replace` would read that as a
 * pattern. With the detail `120`, `textTooLong` becomes "A text is too long: it may have at most
 * 120 characters."
 */
const DETAIL = '{detail}'

/** Puts a product's name or the like into a message that has a place for one. */
export const withDetail = (message: string, detail: string): string => message.split(DETAIL).join(detail)

/**
 * Looks only through `formMessages`; for another table of messages call `arabicIn` directly. The
 * text must agree with the English one to the letter, case and punctuation included. Where a
 * detail was carried over, the result holds two invisible isolation marks around it, so it is not
 * equal to what `withDetail` makes of the same Arabic text and detail.
 */
export const formMessageAr = (message: string): string | undefined => arabicIn(formMessages, message)

/** The Arabic of one of the messages, with its detail carried over. */
export function arabicIn(
  messages: Readonly<Record<string, { readonly en: string; readonly ar: string }>>,
  message: string,
): string | undefined {
  // Entries are tried in the order in which they are written, and the first that fits wins. Both
  // tests are made on one entry before the next is looked at, so a loosely worded message with a
  // detail, placed early, would take a sentence that a later entry matches exactly. Keep the fixed
  // parts of such messages distinctive, and don't give two entries the same English text with
  // different Arabic, as the second would never be reached.
  for (const { en, ar } of Object.values(messages)) {
    // The only way in which a message without a place for a detail can match, since the lines
    // below skip those. A message whose place was never filled also ends here, and gets its Arabic
    // with `{detail}` still in it, ready for `withDetail`.
    if (en === message) return ar
    // Cuts the English text into the fixed parts around the detail. `Barcode {detail} is already
    // assigned to another product.` gives "Barcode " and " is already assigned to another
    // product."; a text without a place gives one part, so `after` is undefined. A text that ends
    // with its place, such as `The file could not be written: {detail}`, gives an empty `after`,
    // which is why the next line compares with undefined instead of testing for falsehood. Just
    // two parts are read, so an English text may have only one place.
    const [before = '', after] = en.split(DETAIL)
    // Both ends have to fit, because messages can share one of them: `printerUnreachable` and
    // `printerMissing` both begin with `The printer "` and differ only after the name. What lies
    // between the ends is the detail, whatever it contains. For "Barcode 6281 is already assigned
    // to another product." the parts have 8 and 40 characters of 52, so characters 8 to 12 are cut
    // out, giving `6281`. If the Arabic has no place, as with `stocktakeClosed`, the detail is
    // dropped and the Arabic is returned as it stands.
    if (after === undefined || !message.startsWith(before) || !message.endsWith(after)) continue
    // isolated: the detail may be in Latin script
    return withDetail(ar, `\u2068${message.slice(before.length, message.length - after.length)}\u2069`)
  }
  // No entry fits: the sentence belongs to another table, or its wording is no longer the one
  // written here. Undefined, not the English text, lets the caller tell this apart from a
  // translation and choose what to show.
  return undefined
}
