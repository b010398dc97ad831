/*
 * Holds the payment texts in English and Arabic, for the payment dialog and the last-sale box
 * among others. Components pass an entry to the translation function, which returns the text to
 * show. Some entries are reached by a computed key: the dialog looks up the problem code from
 * enteredPayment here, so those codes and these keys have to stay the same words.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The keys nothingDue, cashTooLarge, insufficientPayment, aboveTotal and nothingByCard double as
 * problem codes. Because satisfies keeps the exact keys, renaming one makes that lookup a type
 * error, while each entry must still be a Label. Several texts quote a control, such as Complete
 * sale, Cash, Pay, Clear or the Esc key, and must change together with it in both languages. The
 * texts about sending again promise that a sale is recorded only once, so they hold only as long
 * as a repeated sending is recognised as the same sale.
 */
export const payment = {
  completePayment: { en: 'Complete payment', ar: 'إتمام الدفع' },
  amountReceived: { en: 'Amount received', ar: 'المبلغ المستلم' },
  changeLabel: { en: 'Change', ar: 'الباقي للعميل' },
  cardPaymentNote: {
    en: 'Charge the total on the card terminal, then press Complete sale.',
    ar: 'اسحب الإجمالي على جهاز الشبكة، ثم اضغط إتمام البيع.',
  },
  cashTooLarge: {
    en: 'The amount received is unrealistically large for this total — check it.',
    ar: 'المبلغ المستلم كبير بشكل غير منطقي مقارنة بالإجمالي — تحقق منه.',
  },
  nothingDue: {
    en: 'The discount leaves nothing to pay. An invoice needs a total above 0.',
    ar: 'الخصم يساوي قيمة الفاتورة كلها. يجب أن يكون إجمالي الفاتورة أكبر من 0.',
  },
  insufficientPayment: {
    en: 'Payment amount is less than the total due.',
    ar: 'مبلغ الدفع أقل من الإجمالي المستحق.',
  },
  scanDuringPayment: {
    en: 'A barcode was scanned while the payment window is open — it was ignored. Close payment (Esc) to add more items.',
    ar: 'تم مسح باركود أثناء فتح نافذة الدفع — تم تجاهله. أغلق الدفع (Esc) لإضافة أصناف أخرى.',
  },
  completeSale: { en: 'Complete sale', ar: 'إتمام البيع' },
  onAccount: { en: 'On account', ar: 'على الحساب' },
  onAccountOf: { en: 'On the account of', ar: 'على حساب العميل' },
  aboveTotal: {
    en: 'In a credit sale, take at most the total.',
    ar: 'في البيع الآجل لا يزيد المبلغ المستلم على الإجمالي.',
  },
  nothingByCard: {
    en: 'Enter what was charged on the card. If everything goes on account, choose Cash and 0.',
    ar: 'أدخل المبلغ المسحوب من البطاقة. إذا كان المبلغ كله على الحساب فاختر «نقدي» و0.',
  },
  sentBefore: {
    en: 'This was sent before, but no answer came. Send it again: it is recorded only once.',
    ar: 'أُرسلت هذه العملية من قبل ولم يصل رد. أعد إرسالها، وستُسجّل مرة واحدة فقط.',
  },
  unanswered: {
    en: 'This sale has no answer yet. Press Pay to send it again: it is recorded only once. Before you clear it instead, look in the invoices.',
    ar: 'لم يصل رد على هذا البيع بعد. اضغط زر الدفع لإعادة إرساله، وسيُسجّل مرة واحدة فقط. وإن أردت مسحه بدلًا من ذلك فراجع الفواتير أولًا.',
  },
  clearInstead: {
    en: 'The last item stays: this sale may have been recorded. To give it up, look in the invoices, then press Clear.',
    ar: 'لا يمكن حذف آخر صنف، فقد يكون هذا البيع مسجلًا. للتخلي عنه راجع الفواتير، ثم اضغط زر المسح.',
  },
  orderKeepsLastLine: {
    en: 'The last item stays, because this ticket belongs to an online order. Add another item first, or press Clear to return the order to the list.',
    ar: 'لا يمكن حذف آخر صنف، فهذه الفاتورة لطلب أونلاين. أضف صنفًا آخر أولًا، أو اضغط زر المسح لإرجاع الطلب إلى قائمة الطلبات.',
  },
  takeNoMoney: {
    en: 'Take no money for this cart, and give back what you have already taken in cash or by card.',
    ar: 'لا تستلم أي مبلغ عن هذه السلة، وأعد ما سبق أن استلمته نقدًا أو بالبطاقة.',
  },
  thenClear: { en: 'Then press Clear.', ar: 'ثم اضغط زر المسح.' },
  addedNotPaid: { en: 'Added here and not paid yet:', ar: 'أُضيف هنا ولم يُدفع بعد:' },
  addedTellKitchen: {
    en: 'Added, not paid yet. Tell the kitchen:',
    ar: 'أُضيف ولم يُدفع بعد. أخبر المطبخ:',
  },
  keepAdded: { en: 'Keep only what was added', ar: 'إبقاء ما أُضيف فقط' },
  soldEarlier: {
    en: 'This sale had already been recorded when it was first sent. Your later changes are not in it.',
    ar: 'كان هذا البيع قد سُجّل عند إرساله أول مرة. لا يشمل تغييراتك اللاحقة.',
  },
  viewInvoice: { en: 'View invoice', ar: 'عرض الفاتورة' },
} satisfies Record<string, Label>
