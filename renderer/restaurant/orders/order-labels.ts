/*
 * Holds the English and Arabic wording that the order screens share, as plain data without logic.
 * Components pass an entry to the translate function from useT, while helpers such as advanceOf,
 * resumeOffer and toSettle return entries and leave the choice of language to whoever renders
 * them. Some entries are also reused as button labels in orderQuestions, so a change of wording
 * here shows on the card and in the confirmation alike.
 */
import type { OrderPayment, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * Using satisfies checks that each entry is a Label yet keeps the exact keys, so a misspelt key is
 * a compile error. Some keys are looked up by value: OrderNotes reads customerNote, internalNote
 * and customerMessage by the kind of the note, so they must match the contract's names. The
 * wording of paidElsewhere must also appear, in quotes, in the message for an online order that
 * could not be opened, which a test checks. The entries openCheckout and openOnlineOrder read the
 * same in English and differ only in Arabic.
 */
export const orderLabels = {
  restaurant: { en: 'Restaurant', ar: 'المطعم' },
  store: { en: 'Store', ar: 'المتجر' },
  orders: { en: 'Orders', ar: 'الطلبات' },
  kitchenDisplay: { en: 'Kitchen Display', ar: 'شاشة المطبخ' },
  incomingOrders: { en: 'Incoming orders', ar: 'الطلبات الواردة' },
  noOrders: { en: 'No open orders', ar: 'لا توجد طلبات مفتوحة' },
  noOrdersHint: {
    en: 'Orders from the ordering site appear here, but not what is sold at the register.',
    ar: 'تظهر هنا الطلبات الواردة من «موقع الطلبات»، وليس ما يُباع في نقطة البيع.',
  },
  loadFailed: { en: 'Failed to load orders', ar: 'تعذر تحميل الطلبات' },
  customerNote: { en: 'Customer note', ar: 'ملاحظة العميل' },
  internalNote: { en: 'Internal note', ar: 'ملاحظة داخلية' },
  customerMessage: { en: 'Message to customer', ar: 'رسالة للعميل' },
  delivered: { en: 'Delivered', ar: 'تم التسليم' },
  openCheckout: { en: 'Open checkout', ar: 'استدعاء' },
  openOnlineOrder: { en: 'Open checkout', ar: 'فتح بالكاشير / تحصيل' },
  reviewRequired: { en: 'Review required', ar: 'يتطلب مراجعة' },
  otherCashier: { en: 'Assigned to another cashier', ar: 'مسند لكاشير آخر' },
  addedLater: { en: 'Added later', ar: 'أُضيف لاحقًا' },
  removedAtRegister: { en: 'Removed at the register', ar: 'حُذف في الكاشير' },
  cancelledByCustomer: { en: 'Cancelled', ar: 'أُلغي' },
  madeBefore: { en: 'Already made', ar: 'سبق تحضيره' },
  dismiss: { en: 'Dismiss', ar: 'إخفاء' },
  changedAfterInvoice: { en: 'Changed after the invoice', ar: 'تغيّر الطلب بعد الفاتورة' },
  cancelledAfterInvoice: { en: 'Cancelled after the invoice', ar: 'أُلغي الطلب بعد الفاتورة' },
  paidTwice: { en: 'Paid twice: here and online', ar: 'دُفع مرتين: هنا وأونلاين' },
  settleChange: {
    en: 'Sell what was added, and return what was taken out.',
    ar: 'بِع ما أُضيف، وأرجع ما أُزيل.',
  },
  settleByCard: {
    en: 'Already paid online: no money changes hands. Sell what was added, and return what was taken out, both by card.',
    ar: 'دُفع ذلك أونلاين، فلا تأخذ مالًا ولا تُعده. بِع ما أُضيف وأرجع ما أُزيل بالبطاقة.',
  },
  settleTotal: { en: 'Collect the difference, or give it back.', ar: 'حصّل الفرق أو أعده إلى العميل.' },
  feesAndDiscounts: { en: 'Fees and discounts', ar: 'الرسوم والخصومات' },
  returnInvoice: {
    en: 'Return the invoice and give the customer the money back.',
    ar: 'أرجع الفاتورة وأعد المبلغ إلى العميل.',
  },
  giveBackPayment: {
    en: 'Give the customer the second payment back.',
    ar: 'أعد إلى العميل الدفعة الثانية.',
  },
  cashOfOtherDevice: { en: 'Another device has this order', ar: 'هذا الطلب لدى جهاز آخر' },
  handCashOver: {
    en: 'Its cash was taken here. Take it to that device, or give it back if the customer has paid there.',
    ar: 'استُلم نقده هنا. سلّمه إلى ذلك الجهاز، أو أعده إلى العميل إن كان قد دفع هناك.',
  },
  noCashTaken: { en: 'No cash was taken', ar: 'لم يُستلم نقد' },
  difference: { en: 'Difference', ar: 'الفرق' },
  settled: { en: 'Settled', ar: 'تمت التسوية' },
  paidElsewhere: { en: 'Paid elsewhere', ar: 'دُفع بطريقة أخرى' },
  customerCancelled: { en: 'Customer cancelled', ar: 'ألغاه العميل' },
  servedBefore: { en: 'Already handed over: collect the money.', ar: 'سُلِّم قبل الإلغاء: حصّل المبلغ.' },
  noPayment: { en: 'No payment', ar: 'بدون دفع' },
  alreadyInvoiced: { en: 'This order is already invoiced', ar: 'هذا الطلب لديه فاتورة مكتملة بالفعل' },
  saleCancelled: { en: 'The sale of this order was cancelled', ar: 'أُلغيت عملية البيع الخاصة بهذا الطلب' },
} satisfies Record<string, Label>

/**
 * The Record type demands a label for each status, so a status added to the contract fails to
 * compile until it is worded here. The labels name a state, but advanceOf also puts them on its
 * button: a pending order's button reads "Preparing", the status that it leads to.
 */
export const STATUS_LABEL: Readonly<Record<RestaurantOrderStatus, Label>> = {
  pending: { en: 'Pending', ar: 'بانتظار التحضير' },
  preparing: { en: 'Preparing', ar: 'قيد التحضير' },
  ready: { en: 'Ready', ar: 'جاهز' },
  completed: { en: 'Completed', ar: 'مكتمل' },
  cancelled: { en: 'Cancelled', ar: 'ملغي' },
}

/** Of orders for which nothing is to be collected. */
export const PAYMENT_LABEL: Readonly<Record<Exclude<OrderPayment, 'due'>, Label>> = {
  'taken in cash': { en: 'Taken in cash', ar: 'استُلم نقدًا' },
  paid: common.paid,
  'on account': payment.onAccount,
}
