/** What table orders and online orders refuse. */
export const orderMessages = {
  orderAlreadyInvoiced: {
    en: 'Order already invoiced or cancelled.',
    ar: 'الطلب مفوتر أو ملغي.',
  },
  onlineReceivingStopped: {
    en: 'Receiving online orders is stopped. Start it in the settings, then open this order again.',
    ar: 'استقبال الطلبات الأونلاين متوقف. شغّله من الإعدادات ثم افتح هذا الطلب من جديد.',
  },
  onlineOrderNeedsReview: {
    en: 'This order must be checked on the ordering platform before it is paid.',
    ar: 'يجب مراجعة هذا الطلب على منصة الطلبات قبل تحصيله.',
  },
  onlineOrderCancelled: { en: 'This order was cancelled.', ar: 'أُلغي هذا الطلب.' },
  onlineOrderChanged: {
    en: 'This order has been changed since it was opened here. Open it again from “Orders”.',
    ar: 'تغيّر هذا الطلب بعد فتحه هنا. افتحه من جديد من «الطلبات».',
  },
  onlineOrderPaid: { en: 'This order is already paid.', ar: 'هذا الطلب مدفوع بالفعل.' },
  onlineOrderTaken: {
    en: 'Another device is handling this order.',
    ar: 'يعالج جهاز آخر هذا الطلب.',
  },
  onlineOrderAtRegister: {
    en: 'This order is open at a register. Take the money there, or clear that cart first.',
    ar: 'هذا الطلب مفتوح في نقطة بيع. حصّل المبلغ هناك أو أفرغ سلتها أولًا.',
  },
  onlineOrderChangedAgain: {
    en: 'The customer has changed this order again. Look at what is new first.',
    ar: 'غيّر العميل هذا الطلب مرة أخرى. راجع الجديد أولًا.',
  },
  onlinePaymentNotAsked: {
    en: 'This payment has been dealt with, or the customer has changed the order.',
    ar: 'سبق التعامل مع هذه الدفعة، أو غيّر العميل الطلب.',
  },
  orderingPlatformUnreachable: {
    en: "The ordering platform can't be reached. Try again in a moment.",
    ar: 'تعذر الوصول إلى منصة الطلبات. حاول مرة أخرى بعد قليل.',
  },
  onlineOrderNotOpened: {
    en: "The ordering platform can't be reached. Try again in a moment, or sell the goods by hand and press “Paid elsewhere” on this order.",
    ar: 'تعذر الوصول إلى منصة الطلبات. حاول بعد قليل، أو أدخل الأصناف يدويًا في نقطة البيع ثم اضغط «دُفع بطريقة أخرى» على هذا الطلب.',
  },
  platformOrderId: { en: 'Invalid platform order id.', ar: 'رقم طلب المنصة غير صالح.' },
  platformOrderEmpty: { en: 'The platform order has no items.', ar: 'طلب المنصة بلا أصناف.' },
  platformUserDisabled: {
    en: 'The online-platform user is disabled: re-enable it so platform sales can be recorded.',
    ar: 'المستخدم online-platform معطّل: أعد تفعيله لتسجيل مبيعات المنصة.',
  },
  orderNotFound: { en: 'The requested order was not found.', ar: 'الطلب غير موجود.' },
  // the detail names two statuses in English, so the Arabic does without it
  orderMoveRefused: {
    en: 'Cannot move order from {detail}.',
    ar: 'لا يمكن نقل الطلب من حالته الحالية إلى هذه الحالة. ربما نُقل من شاشة أخرى.',
  },
  orderNotCancelled: { en: "This order isn't cancelled.", ar: 'هذا الطلب غير ملغي.' },
  selectedTableNotFound: { en: 'The selected table was not found.', ar: 'الطاولة المختارة غير موجودة.' },
  selectedAreaNotFound: { en: 'The selected area was not found.', ar: 'المنطقة المختارة غير موجودة.' },
  tableCodeTaken: { en: 'That table code is already in use.', ar: 'رمز الطاولة مستخدم لطاولة أخرى.' },
  orderNotCollectable: {
    wording: 'ar',
    en: 'Check this order before you take money for it: it is cancelled, paid, or not assigned to this device.',
    ar: 'يجب مراجعة حالة الطلب قبل تحصيله: ملغي أو مدفوع أو غير مسند لهذا الجهاز.',
  },
} as const
