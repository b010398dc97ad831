/** What the books refuse. */
export const accountingMessages = {
  notEnabled: { en: 'Accounting is not enabled.', ar: 'المحاسبة غير مفعّلة.' },
  alreadyEnabled: { en: 'Accounting is already enabled.', ar: 'المحاسبة مفعّلة مسبقًا.' },
  accountUnknown: { en: 'Account not found.', ar: 'الحساب غير موجود.' },
  accountCodeTaken: { en: 'Account code already exists.', ar: 'رمز الحساب موجود مسبقًا.' },
  parentOfOtherType: {
    en: 'Parent account must exist and have the same type.',
    ar: 'الحساب الأب يجب أن يكون موجودًا ومن نفس النوع.',
  },
  systemAccountStays: { en: 'System accounts cannot be deactivated.', ar: 'لا يمكن إيقاف حسابات النظام.' },
  systemAccountMissing: { en: 'System account missing: {detail}', ar: 'حساب نظام مفقود: {detail}' },
  accountTakesNoEntries: {
    en: 'Account {detail} cannot be posted to.',
    ar: 'لا يمكن الترحيل على الحساب {detail}.',
  },
  controlAccount: {
    en: 'Account {detail} is a control account and cannot be posted to manually.',
    ar: 'الحساب {detail} حساب مراقبة يُرحَّل تلقائيًا ولا يُقيَّد عليه يدويًا.',
  },
  // the Arabic does without the two sums
  notBalanced: {
    en: 'Journal entry is not balanced ({detail}).',
    ar: 'القيد غير متوازن: المدين لا يساوي الدائن.',
  },
  periodLocked: {
    en: 'The accounting period is locked for this date.',
    ar: 'الفترة المحاسبية مقفلة لهذا التاريخ. أعد فتح الشهر أو اختر تاريخًا بعد الإقفال.',
  },
  stockCostUnknown: {
    en: 'Inventory cost is unavailable.',
    ar: 'تكلفة المخزون غير متاحة. راجع أرصدة وتكاليف المخزون قبل الترحيل.',
  },
  entryUnknown: { en: 'Journal entry not found.', ar: 'القيد غير موجود.' },
  lineAccountUnknown: { en: 'Unknown account on a line.', ar: 'حساب غير معروف في أحد السطور.' },
  lineCostCenterUnusable: {
    en: 'Unknown or inactive cost centre on a line.',
    ar: 'مركز تكلفة غير معروف أو موقوف في أحد السطور.',
  },
  lineNeedsOneAmount: {
    en: 'Each line must have exactly one positive amount (debit or credit).',
    ar: 'كل سطر يجب أن يحتوي على مبلغ واحد فقط: مدين أو دائن.',
  },
  alreadyReversed: { en: 'This entry was already reversed.', ar: 'هذا القيد معكوس مسبقًا.' },
  reversalStays: { en: 'A reversal entry cannot be reversed.', ar: 'لا يمكن عكس قيد عكسي.' },
  invoiceAttachedAlready: {
    en: 'This entry already has an invoice attached.',
    ar: 'هذا القيد مرفق به فاتورة مسبقًا.',
  },
  noInvoiceAttached: { en: 'No invoice is attached to this entry.', ar: 'لا توجد فاتورة مرفقة بهذا القيد.' },
  invoiceFileTooLarge: { en: 'The invoice file is larger than 5 MB.', ar: 'ملف الفاتورة أكبر من 5 ميجا.' },
  invoiceFileOfOtherType: {
    en: 'The invoice file content does not match its type.',
    ar: 'محتوى ملف الفاتورة لا يطابق نوعه.',
  },
  invoiceOpensOnDesktop: {
    en: 'An attached invoice can only be opened in the desktop application.',
    ar: 'لا يمكن فتح الفاتورة المرفقة إلا في تطبيق سطح المكتب.',
  },
  invoiceFolderUnsafe: {
    en: 'The folder for opened invoices is a link or belongs to another user of this machine.',
    ar: 'مجلد الفواتير المفتوحة رابط أو يخص مستخدمًا آخر لهذا الجهاز.',
  },
  dateInvalid: { en: 'Invalid date', ar: 'التاريخ غير صحيح.' },
  yearInvalid: { en: 'Invalid year.', ar: 'السنة غير صحيحة.' },
  lockInFuture: { en: 'A period cannot be closed in the future.', ar: 'لا يمكن إقفال فترة في المستقبل.' },
  lockBeforeStart: { en: 'Date is before accounting started.', ar: 'التاريخ قبل بدء المحاسبة.' },
  lockedFurther: {
    en: 'The period is already closed through a later date.',
    ar: 'الفترة مقفلة حتى تاريخ لاحق.',
  },
  monthUnfinished: { en: 'The month has not finished yet.', ar: 'الشهر لم ينتهِ بعد.' },
  monthBeforeStart: { en: 'This month is before accounting started.', ar: 'هذا الشهر قبل بدء المحاسبة.' },
  monthClosedAlready: { en: 'This month is already closed.', ar: 'هذا الشهر مقفل مسبقًا.' },
  noMonthClosed: { en: 'No month is closed.', ar: 'لا يوجد شهر مقفل.' },
  yearUnfinished: { en: 'The year has not finished yet.', ar: 'السنة لم تنتهِ بعد.' },
  yearClosedAlready: { en: 'This year is already closed.', ar: 'هذه السنة مقفلة مسبقًا.' },
  yearOfMonthClosed: {
    en: 'The year {detail} is closed; its months cannot be reopened.',
    ar: 'سنة {detail} مقفلة، ولا يمكن إعادة فتح أشهرها.',
  },
  assetWithoutCost: { en: 'Cost must be greater than zero.', ar: 'التكلفة يجب أن تكون أكبر من صفر.' },
  salvageNotBelowCost: {
    en: 'Salvage value must be below the cost.',
    ar: 'القيمة التخريدية يجب أن تكون أقل من التكلفة.',
  },
  openingAssetWithVat: { en: 'Opening assets carry no VAT.', ar: 'الأصول الافتتاحية لا تحمل ضريبة.' },
  assetBeforeBooks: {
    en: 'This asset was bought before accounting started: choose "Already owned".',
    ar: 'اشتُري هذا الأصل قبل بدء المحاسبة، فاختر «مملوك سابقًا».',
  },
  assetUnknown: { en: 'Asset not found.', ar: 'الأصل غير موجود.' },
  alreadyDisposed: { en: 'This asset was already disposed.', ar: 'هذا الأصل مستبعد مسبقًا.' },
  disposalDateInvalid: { en: 'Invalid disposal date.', ar: 'تاريخ الاستبعاد غير صحيح.' },
  depreciationBehind: {
    en: 'Run depreciation up to the disposal date first.',
    ar: 'شغّل الإهلاك حتى تاريخ الاستبعاد أولًا.',
  },
  lineOfOtherAccount: {
    en: 'A selected transaction does not belong to this account.',
    ar: 'إحدى الحركات المختارة لا تخص هذا الحساب.',
  },
  lineReconciledAlready: {
    en: 'A selected transaction is already reconciled.',
    ar: 'إحدى الحركات المختارة مطابَقة من قبل.',
  },
  lineAfterStatement: {
    en: 'A selected transaction is after the statement date.',
    ar: 'إحدى الحركات المختارة بعد تاريخ الكشف.',
  },
  tooManyLines: {
    en: 'At most 10,000 transactions can be reconciled at once. Take an earlier statement date.',
    ar: 'لا يمكن مطابقة أكثر من 10,000 حركة دفعة واحدة. اختر تاريخ كشف أقدم.',
  },
  statementDiffers: {
    en: 'Selected transactions do not match the statement balance (difference {detail}).',
    ar: 'الحركات المختارة لا تطابق رصيد الكشف (الفرق {detail}).',
  },
  costCenterCodeInvalid: {
    en: 'Cost centre code: 1-20 letters, digits or dashes.',
    ar: 'رمز مركز التكلفة: من 1 إلى 20 حرفًا أو رقمًا أو شرطة.',
  },
  costCenterCodeTaken: { en: 'Cost centre code already exists.', ar: 'رمز مركز التكلفة موجود مسبقًا.' },
  costCenterUnknown: { en: 'Cost centre not found.', ar: 'مركز التكلفة غير موجود.' },
  costCenterUnusable: { en: 'Unknown or inactive cost centre.', ar: 'مركز تكلفة غير معروف أو موقوف.' },
  budgetAccountRepeated: { en: 'An account appears twice in the budget.', ar: 'حساب مكرر في الموازنة.' },
  budgetAccountUnknown: { en: 'Unknown account in the budget.', ar: 'حساب غير معروف في الموازنة.' },
  budgetAccountOfOtherType: {
    en: 'Only revenue and expense accounts can be budgeted.',
    ar: 'الموازنة لحسابات الإيرادات والمصروفات فقط.',
  },
} as const
