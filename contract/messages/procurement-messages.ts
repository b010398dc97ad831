import type { Message } from './message.ts'

/** What buying refuses. The services word some of it in Arabic. */
export const procurementMessages = {
  supplierCardMissing: {
    wording: 'ar',
    en: 'Create a card for this supplier first, then choose it from the list.',
    ar: 'أنشئ بطاقة المورد أولًا ثم اختره من القائمة.',
  },
  taxOfUnregisteredSupplier: {
    wording: 'ar',
    en: 'A supplier that is not registered for VAT cannot charge VAT on the additional costs. Record their tax invoice under the registered supplier that issued it.',
    ar: 'لا تسجل ضريبة على فاتورة مورد غير مسجل. أثبت فاتورة التكاليف الضريبية من المورد المسجل الذي أصدرها.',
  },
  taxNotRecoverable: {
    wording: 'ar',
    en: 'To recover local VAT, complete the card of the registered Saudi supplier and enter the number of their original invoice. Import VAT is not the VAT of a local supplier invoice.',
    ar: 'لخصم الضريبة المحلية: استكمل بطاقة المورد السعودي المسجل وأدخل رقم فاتورته الأصلية. لا تُعامل ضريبة الاستيراد كضريبة فاتورة مورد محلي.',
  },
  creditLimitExceeded: {
    wording: 'ar',
    en: 'The purchase exceeds the credit limit of this supplier.',
    ar: 'تجاوزت الفاتورة الحد الائتماني للمورد.',
  },
  supplierInvoiceTaken: {
    wording: 'ar',
    en: 'An invoice with this number is already recorded for this supplier.',
    ar: 'رقم فاتورة المورد مسجل مسبقًا لهذا المورد.',
  },
  purchaseDatesInvalid: {
    wording: 'ar',
    en: 'The dates of the purchase are not valid. The due date cannot be before the invoice date.',
    ar: 'تواريخ فاتورة المشتريات غير صحيحة.',
  },
  costRecoveryMissing: {
    wording: 'ar',
    en: 'Enter how much of the VAT on the additional costs is recoverable.',
    ar: 'حدد أهلية ضريبة التكاليف الإضافية.',
  },
  lineRecoveryMissing: {
    wording: 'ar',
    en: 'Choose the input VAT recovery of each taxed product.',
    ar: 'حدد أهلية استرداد ضريبة المدخلات لكل صنف خاضع للضريبة.',
  },
  supplierNotPayable: {
    wording: 'ar',
    en: 'The supplier does not exist or is disabled.',
    ar: 'المورد غير موجود أو موقوف.',
  },
  paymentAboveBalance: {
    wording: 'ar',
    en: 'A payment is more than zero and at most what is owed to the supplier.',
    ar: 'قيمة السداد تتجاوز رصيد المورد أو غير صالحة.',
  },
  purchaseNotPayable: {
    wording: 'ar',
    en: 'Choose a completed purchase of this supplier.',
    ar: 'اختر فاتورة مشتريات معتمدة لهذا المورد.',
  },
  paymentAboveDue: {
    wording: 'ar',
    en: 'The payment exceeds what is still owed for this purchase after its returns.',
    ar: 'قيمة السداد تتجاوز المتبقي بعد المرتجعات لهذه الفاتورة.',
  },
  tooManyDocuments: {
    wording: 'ar',
    en: 'Choose a shorter period: the report holds at most 5,000 documents, and leaves none out.',
    ar: 'ضيق فترة التقرير إلى 5000 مستند أو أقل لتصدير جميع النتائج دون اقتطاع.',
  },
  tooManyReportRows: {
    wording: 'ar',
    en: 'Choose a shorter period: the report has too many rows to be exported.',
    ar: 'ضيق فترة التقرير: تجاوز عدد الصفوف حد التصدير.',
  },
  attachmentMissing: { wording: 'ar', en: 'The attachment was not found.', ar: 'المرفق غير موجود.' },
  tooManyAttachments: {
    wording: 'ar',
    en: 'At most ten files can be attached at once.',
    ar: 'الحد الأقصى عشرة مرفقات في العملية.',
  },
  supplierAttachmentsFull: {
    wording: 'ar',
    en: 'A supplier has at most ten attached files.',
    ar: 'الحد الأقصى عشرة مرفقات للمورد.',
  },
  attachmentInvalid: { wording: 'ar', en: 'The attachment is not valid.', ar: 'بيانات المرفق غير صالحة.' },
  attachmentEncoding: {
    wording: 'ar',
    en: 'The attachment is not encoded correctly.',
    ar: 'ترميز المرفق غير صحيح.',
  },
  attachmentTooLarge: {
    wording: 'ar',
    en: 'An attachment has at most 5 MB.',
    ar: 'يجب ألا يتجاوز المرفق 5 ميجابايت.',
  },
  attachmentContent: {
    wording: 'ar',
    en: 'The content of the attachment does not match its type, or holds XML that is not allowed.',
    ar: 'محتوى المرفق لا يطابق نوعه أو يحتوي XML غير مسموح.',
  },
  periodReversed: { wording: 'ar', en: 'The period begins after its end.', ar: 'بداية الفترة بعد نهايتها.' },
  periodMissing: {
    wording: 'ar',
    en: 'Choose the start and the end of the period.',
    ar: 'حدد بداية الفترة ونهايتها.',
  },
  purchaseKeyReused: {
    wording: 'ar',
    en: 'This purchase is already recorded, with other content.',
    ar: 'مفتاح الاعتماد مستخدم لبيانات مختلفة.',
  },
  returnKeyReused: {
    wording: 'ar',
    en: 'This return is already recorded, with other content.',
    ar: 'مفتاح المرتجع مستخدم لبيانات مختلفة.',
  },
  countryCode: {
    wording: 'ar',
    en: 'A country code has two letters, such as SA.',
    ar: 'رمز الدولة حرفان، مثل SA.',
  },
  dueDays: {
    wording: 'ar',
    en: 'The payment period is a whole number from 0 to 3650 days.',
    ar: 'فترة الاستحقاق عدد صحيح من 0 إلى 3650 يومًا.',
  },
  creditLimit: {
    wording: 'ar',
    en: 'The credit limit is an amount from 0 to 999,999,999.99.',
    ar: 'حد الائتمان مبلغ من 0 إلى 999,999,999.99.',
  },
  supplierVatNumber: {
    wording: 'ar',
    en: 'Enter a valid Saudi VAT number of 15 digits.',
    ar: 'أدخل رقمًا ضريبيًا سعوديًا صحيحًا من 15 رقمًا.',
  },
  registeredSupplierField: {
    wording: 'ar',
    en: 'This is required for a Saudi supplier that is registered for VAT.',
    ar: 'هذا البيان مطلوب للمورد السعودي المسجل ضريبيًا.',
  },
  buildingNumber: {
    wording: 'ar',
    en: 'A building number has four digits.',
    ar: 'رقم المبنى أربعة أرقام.',
  },
  postalCode: {
    wording: 'ar',
    en: 'A postal code has five digits.',
    ar: 'الرمز البريدي خمسة أرقام.',
  },
  additionalNumber: {
    wording: 'ar',
    en: 'An additional number has four digits.',
    ar: 'الرقم الإضافي أربعة أرقام.',
  },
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
} as const

/** A text of a supplier's profile is too long. */
export const profileTextTooLong = (longest: number): Message => ({
  wording: 'ar',
  en: `This has at most ${longest} characters.`,
  ar: `لا يزيد هذا البيان على ${longest} حرفًا.`,
})
