/** What shifts and the cash drawer refuse. */
export const cashMessages = {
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
  cashAmountZero: { en: 'Transaction amount must not be zero.', ar: 'أدخل مبلغاً لا يقل عن هللة واحدة.' },
  cashAmountNegative: {
    en: 'Transaction amount must be greater than zero.',
    ar: 'يجب أن يكون مبلغ المعاملة أكبر من صفر.',
  },
  expenseTax: {
    wording: 'ar',
    en: 'Enter the VAT of the expense, at most its amount, and how much of it is recoverable.',
    ar: 'حدد مبلغ ضريبة المصروف وأهلية الخصم، ضمن إجمالي المصروف.',
  },
} as const
