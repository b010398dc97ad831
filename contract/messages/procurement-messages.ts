/** What buying refuses. The services word some of it in Arabic. */
export const procurementMessages = {
  supplierCardMissing: {
    en: 'Create a card for this supplier first, then choose it from the list.',
    ar: 'أنشئ بطاقة المورد أولًا ثم اختره من القائمة.',
  },
  taxOfUnregisteredSupplier: {
    en: 'A supplier that is not registered for VAT cannot charge VAT on the additional costs. Record their tax invoice under the registered supplier that issued it.',
    ar: 'لا تسجل ضريبة على فاتورة مورد غير مسجل. أثبت فاتورة التكاليف الضريبية من المورد المسجل الذي أصدرها.',
  },
  taxNotRecoverable: {
    en: 'To recover local VAT, complete the card of the registered Saudi supplier and enter the number of their original invoice. Import VAT is not the VAT of a local supplier invoice.',
    ar: 'لخصم الضريبة المحلية: استكمل بطاقة المورد السعودي المسجل وأدخل رقم فاتورته الأصلية. لا تُعامل ضريبة الاستيراد كضريبة فاتورة مورد محلي.',
  },
  creditLimitExceeded: {
    en: 'The purchase exceeds the credit limit of this supplier.',
    ar: 'تجاوزت الفاتورة الحد الائتماني للمورد.',
  },
  supplierInvoiceTaken: {
    en: 'An invoice with this number is already recorded for this supplier.',
    ar: 'رقم فاتورة المورد مسجل مسبقًا لهذا المورد.',
  },
  purchaseDatesInvalid: {
    en: 'The dates of the purchase are not valid. The due date cannot be before the invoice date.',
    ar: 'تواريخ فاتورة المشتريات غير صحيحة.',
  },
  costRecoveryMissing: {
    en: 'Enter how much of the VAT on the additional costs is recoverable.',
    ar: 'حدد أهلية ضريبة التكاليف الإضافية.',
  },
  lineRecoveryMissing: {
    en: 'Choose the input VAT recovery of each taxed product.',
    ar: 'حدد أهلية استرداد ضريبة المدخلات لكل صنف خاضع للضريبة.',
  },
  supplierNotPayable: {
    en: 'The supplier does not exist or is disabled.',
    ar: 'المورد غير موجود أو موقوف.',
  },
  paymentAboveBalance: {
    en: 'A payment is more than zero and at most what is owed to the supplier.',
    ar: 'قيمة السداد تتجاوز رصيد المورد أو غير صالحة.',
  },
  purchaseNotPayable: {
    en: 'Choose a completed purchase of this supplier.',
    ar: 'اختر فاتورة مشتريات معتمدة لهذا المورد.',
  },
  paymentAboveDue: {
    en: 'The payment exceeds what is still owed for this purchase after its returns.',
    ar: 'قيمة السداد تتجاوز المتبقي بعد المرتجعات لهذه الفاتورة.',
  },
  tooManyDocuments: {
    en: 'Choose a shorter period: the report holds at most 5,000 documents, and leaves none out.',
    ar: 'ضيق فترة التقرير إلى 5000 مستند أو أقل لتصدير جميع النتائج دون اقتطاع.',
  },
  tooManyReportRows: {
    en: 'Choose a shorter period: the report has too many rows to be exported.',
    ar: 'ضيق فترة التقرير: تجاوز عدد الصفوف حد التصدير.',
  },
  attachmentMissing: { en: 'The attachment was not found.', ar: 'المرفق غير موجود.' },
  tooManyAttachments: {
    en: 'At most ten files can be attached at once.',
    ar: 'الحد الأقصى عشرة مرفقات في العملية.',
  },
  supplierAttachmentsFull: {
    en: 'A supplier has at most ten attached files.',
    ar: 'الحد الأقصى عشرة مرفقات للمورد.',
  },
  attachmentInvalid: { en: 'The attachment is not valid.', ar: 'بيانات المرفق غير صالحة.' },
  attachmentEncoding: { en: 'The attachment is not encoded correctly.', ar: 'ترميز المرفق غير صحيح.' },
  attachmentTooLarge: {
    en: 'An attachment has at most 5 MB.',
    ar: 'يجب ألا يتجاوز المرفق 5 ميجابايت.',
  },
  attachmentContent: {
    en: 'The content of the attachment does not match its type, or holds XML that is not allowed.',
    ar: 'محتوى المرفق لا يطابق نوعه أو يحتوي XML غير مسموح.',
  },
  periodReversed: { en: 'The period begins after its end.', ar: 'بداية الفترة بعد نهايتها.' },
  periodMissing: { en: 'Choose the start and the end of the period.', ar: 'حدد بداية الفترة ونهايتها.' },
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
