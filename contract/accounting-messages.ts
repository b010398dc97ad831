/** What the books refuse, in English and Arabic. */
const MESSAGES = {
  'Inventory cost is unavailable.': 'تكلفة المخزون غير متاحة. راجع أرصدة وتكاليف المخزون قبل الترحيل.',
  'A period cannot be closed in the future.': 'لا يمكن إقفال فترة في المستقبل.',
  'A reversal entry cannot be reversed.': 'لا يمكن عكس قيد عكسي.',
  'A selected transaction does not belong to this account.': 'إحدى الحركات المختارة لا تخص هذا الحساب.',
  'A selected transaction is after the statement date.': 'إحدى الحركات المختارة بعد تاريخ الكشف.',
  'A selected transaction is already reconciled.': 'إحدى الحركات المختارة مطابَقة من قبل.',
  'Account code already exists.': 'رمز الحساب موجود مسبقًا.',
  'Account code must be 3-10 digits.': 'رمز الحساب يجب أن يكون من 3 إلى 10 أرقام.',
  'Account not found.': 'الحساب غير موجود.',
  'Accounting is already enabled.': 'المحاسبة مفعّلة مسبقًا.',
  'Accounting is not enabled.': 'المحاسبة غير مفعّلة.',
  'An account appears twice in the budget.': 'حساب مكرر في الموازنة.',
  'An attached invoice can only be opened in the desktop application.':
    'لا يمكن فتح الفاتورة المرفقة إلا في تطبيق سطح المكتب.',
  'An entry needs at least two lines.': 'القيد يحتاج سطرين على الأقل.',
  'Asset name is required.': 'اسم الأصل مطلوب.',
  'Asset not found.': 'الأصل غير موجود.',
  'Budget amounts must be zero or more.': 'مبالغ الموازنة يجب أن تكون صفرًا أو أكثر.',
  'Cost centre code already exists.': 'رمز مركز التكلفة موجود مسبقًا.',
  'Cost centre code: 1-20 letters, digits or dashes.': 'رمز مركز التكلفة: من 1 إلى 20 حرفًا أو رقمًا أو شرطة.',
  'Cost centre not found.': 'مركز التكلفة غير موجود.',
  'Cost must be greater than zero.': 'التكلفة يجب أن تكون أكبر من صفر.',
  'Date is before accounting started.': 'التاريخ قبل بدء المحاسبة.',
  'Description is required.': 'البيان مطلوب.',
  'Each line must have exactly one positive amount (debit or credit).':
    'كل سطر يجب أن يحتوي على مبلغ واحد فقط: مدين أو دائن.',
  'Invalid disposal date.': 'تاريخ الاستبعاد غير صحيح.',
  'Invalid month.': 'الشهر غير صحيح.',
  'Invalid purchase date.': 'تاريخ الشراء غير صحيح.',
  'Invalid year.': 'السنة غير صحيحة.',
  'Journal entry not found.': 'القيد غير موجود.',
  'Name is required.': 'الاسم مطلوب.',
  'No invoice is attached to this entry.': 'لا توجد فاتورة مرفقة بهذا القيد.',
  'No month is closed.': 'لا يوجد شهر مقفل.',
  'Only revenue and expense accounts can be budgeted.': 'الموازنة لحسابات الإيرادات والمصروفات فقط.',
  'Opening assets carry no VAT.': 'الأصول الافتتاحية لا تحمل ضريبة.',
  'Parent account must exist and have the same type.': 'الحساب الأب يجب أن يكون موجودًا ومن نفس النوع.',
  'Proceeds must be zero or more.': 'المتحصلات يجب أن تكون صفرًا أو أكثر.',
  'Run depreciation up to the disposal date first.': 'شغّل الإهلاك حتى تاريخ الاستبعاد أولًا.',
  'Salvage value must be below the cost.': 'القيمة التخريدية يجب أن تكون أقل من التكلفة.',
  'Select at least one transaction.': 'اختر حركة واحدة على الأقل.',
  'System accounts cannot be deactivated.': 'لا يمكن إيقاف حسابات النظام.',
  'The accounting period is locked for this date.':
    'الفترة المحاسبية مقفلة لهذا التاريخ. أعد فتح الشهر أو اختر تاريخًا بعد الإقفال.',
  'The folder for opened invoices is a link or belongs to another user of this machine.':
    'مجلد الفواتير المفتوحة رابط أو يخص مستخدمًا آخر لهذا الجهاز.',
  'The invoice file content does not match its type.': 'محتوى ملف الفاتورة لا يطابق نوعه.',
  'The invoice file is empty.': 'ملف الفاتورة فارغ.',
  'The invoice file is larger than 5 MB.': 'ملف الفاتورة أكبر من 5 ميجا.',
  'The invoice file must be a PDF or an image (PNG, JPG, WEBP).':
    'ملف الفاتورة يجب أن يكون PDF أو صورة (PNG أو JPG أو WEBP).',
  'The month has not finished yet.': 'الشهر لم ينتهِ بعد.',
  'The period is already closed through a later date.': 'الفترة مقفلة حتى تاريخ لاحق.',
  'The year has not finished yet.': 'السنة لم تنتهِ بعد.',
  'This asset was already disposed.': 'هذا الأصل مستبعد مسبقًا.',
  'This entry already has an invoice attached.': 'هذا القيد مرفق به فاتورة مسبقًا.',
  'This entry was already reversed.': 'هذا القيد معكوس مسبقًا.',
  'This month is already closed.': 'هذا الشهر مقفل مسبقًا.',
  'This month is before accounting started.': 'هذا الشهر قبل بدء المحاسبة.',
  'This year is already closed.': 'هذه السنة مقفلة مسبقًا.',
  'Unknown account in the budget.': 'حساب غير معروف في الموازنة.',
  'Unknown account on a line.': 'حساب غير معروف في أحد السطور.',
  'Unknown or inactive cost centre on a line.': 'مركز تكلفة غير معروف أو موقوف في أحد السطور.',
  'Unknown or inactive cost centre.': 'مركز تكلفة غير معروف أو موقوف.',
  'Useful life must be 1-600 months.': 'العمر الإنتاجي من 1 إلى 600 شهر.',
  'VAT must be zero or more.': 'الضريبة يجب أن تكون صفرًا أو أكثر.',
  'Write the reason for reopening the month.': 'اكتب سبب إعادة فتح الشهر.',
} as const
/**
 * The union of the exact English sentences above, derived from the keys so that it can't drift
 * from the table. Rewording a key changes the type, and code that still uses the old sentence
 * under this type stops compiling. Sentences with a changing part, such as an account code, are
 * matched by the patterns below and are not members.
 */
export type AccountingMessage = keyof typeof MESSAGES

/** Messages that name something. A builder is given what stood in the place of each "(…)". */
const PATTERNS: readonly (readonly [RegExp, (detail: string) => string])[] = [
  [/^Account (\S+) cannot be posted to\.$/, code => `لا يمكن الترحيل على الحساب ${code}.`],
  [
    /^Account (\S+) is a control account and cannot be posted to manually\.$/,
    code => `الحساب ${code} حساب مراقبة يُرحَّل تلقائيًا ولا يُقيَّد عليه يدويًا.`,
  ],
  [/^Journal entry is not balanced/, () => 'القيد غير متوازن: المدين لا يساوي الدائن.'],
  [
    /^Selected transactions do not match the statement balance \(difference (-?\d+)\)\.$/,
    // isolated: among Arabic words, the minus sign would show behind the amount
    cents => `الحركات المختارة لا تطابق رصيد الكشف (الفرق \u2066${(Number(cents) / 100).toFixed(2)}\u2069).`,
  ],
  [/^System account missing: (.+)/, key => `حساب نظام مفقود: ${key}`],
  [
    /^The year (\d{4}) is closed; its months cannot be reopened\.$/,
    year => `سنة ${year} مقفلة، ولا يمكن إعادة فتح أشهرها.`,
  ],
]

/** The Arabic of a refusal by the books; undefined for any other message. */
export function accountingMessageAr(message: string): string | undefined {
  // Both steps below need the bare sentence: the lookup compares the whole text, and every pattern
  // is anchored at its start, so one leading blank would defeat them. Nothing else is evened out.
  // ' Accounting is not enabled. ' is found, while the same sentence with a small first letter is
  // not.
  const text = message.trim()
  // Only the table's own keys count. A plain index or the "in" operator would also reach what
  // objects inherit, so the message 'constructor' would yield a function instead of undefined.
  // Object.hasOwn doesn't narrow the type of its key, hence the cast, which holds because the
  // check has just succeeded.
  if (Object.hasOwn(MESSAGES, text)) return MESSAGES[text as AccountingMessage]
  // Reached only when no fixed sentence fits. The first pattern that matches wins, so a new one
  // must not also cover a sentence meant for a later one. The two account patterns can't be
  // confused: \S+ takes no blanks, so after the code the next word must be "cannot" in one and
  // "is" in the other.
  for (const [pattern, build] of PATTERNS) {
    // The patterns have no g flag, so exec keeps no position between calls and the shared table
    // can be used again and again. For '… (difference -250).' match[1] is '-250', which the
    // builder divides by 100 and shows as -2.50. The difference must be whole digits: one written
    // with a decimal point matches nothing.
    const match = pattern.exec(text)
    // match[0] would be the whole matched text; the builder wants only the group. The pattern for
    // an unbalanced entry has no group, so match[1] is undefined there, and the fallback gives the
    // builder the string its type asks for. That builder ignores it, so the two totals in the
    // English are not repeated in Arabic.
    if (match) return build(match[1] ?? '')
  }
  // The caller can tell by this that there is no Arabic, and still holds the English message. 'The
  // year 25 is closed; its months cannot be reopened.' ends here, since its pattern asks for four
  // digits.
  return undefined
}
