/** What selling, returns, debit notes and customer accounts refuse. */
export const saleMessages = {
  paymentNotPositive: {
    en: 'Payment amount must be greater than zero.',
    ar: 'يجب أن يكون مبلغ الدفعة أكبر من صفر.',
  },
  paymentAboveBalance: {
    en: 'Payment amount exceeds customer balance.',
    ar: 'مبلغ الدفعة أكبر من رصيد العميل.',
  },
  refundAboveBalance: {
    en: "The refund exceeds the customer's balance. Refund it in cash or by card.",
    ar: 'المبلغ المردود أكبر من رصيد العميل. رُدّه نقداً أو بالبطاقة.',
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
  paymentBelowTotal: {
    en: 'Payment amount is less than the sale total.',
    ar: 'مبلغ الدفع أقل من إجمالي البيع.',
  },
  nothingByCard: {
    en: 'A card payment needs an amount. If everything goes on account, leave it out.',
    ar: 'الدفع بالبطاقة يتطلب مبلغًا. إذا كان المبلغ كله على الحساب فاحذف دفعة البطاقة.',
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
  saleNotFound: { en: 'The requested sale was not found.', ar: 'الفاتورة المطلوبة غير موجودة.' },
  ticketNotResumable: { en: 'Suspended sale could not be resumed.', ar: 'تعذر استئناف الفاتورة المعلقة.' },
  suspendRemoved: { en: 'Suspend feature has been removed.', ar: 'أُزيلت ميزة تعليق الفواتير.' },
  ticketNotCancellable: {
    en: 'Only suspended sales can be cancelled.',
    ar: 'لا يمكن إلغاء إلا الفواتير المعلقة.',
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
  customerNotFound: { en: 'The requested customer was not found.', ar: 'العميل المطلوب غير موجود.' },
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
  buyerChangeForbidden: {
    en: "You do not have permission to change a customer's details. Choose the customer again, or ask a manager.",
    ar: 'ليست لديك صلاحية تعديل بيانات العميل. اختر العميل من جديد أو اطلب ذلك من المدير.',
  },
  refundBelowReturn: {
    wording: 'ar',
    en: 'The amount must be that of the returned goods. Choose the quantity that came back, or settle what the shop keeps separately.',
    ar: 'يجب أن يطابق المبلغ مردود مستند المرتجع. اختر الكمية الفعلية، أو سجّل تسوية مستقلة للمبلغ المحتفظ به؛ لا يُخصم من الصندوق مبلغ غير مردود فعلًا.',
  },
} as const
