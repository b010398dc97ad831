/*
 * Holds the register's wording in English and Arabic, as pairs that components hand to the t of
 * useT. Fixed texts sit in one table, and the text that contains a number is built by a function.
 * The key names inside the texts, such as F4, F8 or Esc, are plain words: the keys themselves are
 * bound in register-shortcuts.ts, so a rebound key has to be changed in both places and in both
 * languages.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The satisfies check holds each entry to the Label shape and still keeps the exact keys, so a
 * misspelt register.something fails to compile. Spaces at the ends of saleCompleted and ofInvoice
 * matter: the last sale panel puts them on lines of their own around the amount and the invoice
 * number, where JSX adds no space. Together they read like "Sale completed: 12.00 — invoice 17".
 * The limits of 3 and 64 characters are written out in the texts, so they do not follow a change
 * of the code that checks them.
 */
export const register = {
  barcodeSku: { en: 'Barcode / SKU', ar: 'الباركود / رمز المنتج' },
  scanPlaceholder: { en: 'Scan or type barcode', ar: 'امسح أو اكتب الباركود' },
  scannerHint: {
    en: 'Scan the product or type its code and press Enter.',
    ar: 'امسح المنتج أو اكتب رمزه واضغط Enter.',
  },
  productSearch: { en: 'Product search', ar: 'بحث المنتجات' },
  searchPlaceholder: { en: 'Search by name or SKU', ar: 'بحث بالاسم أو رمز المنتج' },
  noMatchingProduct: { en: 'No matching product found.', ar: 'لم يتم العثور على منتج مطابق.' },
  chooseFromList: {
    en: 'Several products match. Choose one from the list (↑ ↓ then Enter), or search again:',
    ar: 'أكثر من منتج مطابق. اختر من القائمة (↑ ↓ ثم Enter) أو أعد البحث:',
  },
  stockShort: { en: 'Stock', ar: 'المخزون' },
  saleType: { en: 'Sale type', ar: 'نوع البيع' },
  selectCustomer: { en: 'Select customer', ar: 'اختر العميل' },
  shiftRequiredModule: {
    en: 'Start a shift from the Shifts module before completing sales.',
    ar: 'ابدأ وردية من وحدة الورديات قبل إتمام المبيعات.',
  },
  waitingForInput: {
    en: 'Waiting for scanner input or manual entry…',
    ar: 'في انتظار إدخال الماسح أو الإدخال اليدوي…',
  },
  ticketSummary: { en: 'Ticket summary', ar: 'ملخص الفاتورة' },
  resumedTicket: { en: 'Resumed ticket', ar: 'فاتورة مستأنفة' },
  customerPrefix: { en: 'Customer:', ar: 'العميل:' },
  saleDiscount: { en: 'Sale discount', ar: 'خصم الفاتورة' },
  payShortcut: { en: 'Pay (F4)', ar: 'دفع (F4)' },
  clearCancelShortcut: { en: 'Clear / Cancel (F8)', ar: 'مسح / إلغاء (F8)' },
  confirmClearShortcut: {
    en: 'Press again to clear the ticket (F8)',
    ar: 'اضغط مرة أخرى لمسح الفاتورة (F8)',
  },
  lastReceipt: { en: 'Last receipt', ar: 'آخر إيصال' },
  keyboardHints: { en: 'F2 barcode · +/- qty · Del remove line', ar: 'F2 باركود · +/- كمية · Del حذف السطر' },
  barcodeTooLong: {
    en: 'Scanned code is longer than 64 characters and was not used.',
    ar: 'الكود الممسوح أطول من 64 حرفًا ولم يُستخدم.',
  },
  barcodeUnsupported: {
    en: 'Scanned code has unsupported characters (letters, digits and "-" only). Check the scanner language/layout.',
    ar: 'الكود الممسوح يحتوي على رموز غير مدعومة (أحرف وأرقام و"-" فقط). تحقق من لغة/تخطيط الماسح.',
  },
  barcodeLengthInvalid: {
    en: 'Barcode must be 3 to 64 characters.',
    ar: 'يجب أن يكون الباركود بين 3 و64 حرفًا.',
  },
  noProductBarcode: {
    en: 'No active product found for that barcode. Search by name, or set it aside:',
    ar: 'لم يتم العثور على منتج نشط لهذا الباركود. ابحث عنه بالاسم أو ضعه جانبًا:',
  },
  codeNotEntered: {
    en: 'The code in the barcode field has not been entered. Press Enter to add it, or Esc to delete it.',
    ar: 'الكود المكتوب في خانة الباركود لم يُدخل بعد. اضغط Enter لإضافته أو Esc لحذفه.',
  },
  discountForbidden: {
    en: 'This ticket has a discount, which you may not give. Ask a manager, or clear the ticket.',
    ar: 'في هذه الفاتورة خصم ليست لديك صلاحية منحه. اطلب ذلك من المدير أو امسح الفاتورة.',
  },
  shiftRequired: { en: 'Start a shift before completing sales.', ar: 'ابدأ وردية قبل إتمام المبيعات.' },
  addProductFirst: {
    en: 'Add at least one product before completing the sale.',
    ar: 'أضف منتجاً واحداً على الأقل قبل إتمام البيع.',
  },
  creditCustomerRequired: { en: 'Select a customer for credit sales.', ar: 'اختر عميلاً للمبيعات الآجلة.' },
  wholeQuantity: { en: 'Enter a whole number.', ar: 'أدخل عدداً صحيحاً.' },
  discountAbovePrice: { en: 'The discount is above the price.', ar: 'الخصم أكبر من السعر.' },
  scannedBehindWindow: {
    en: 'Not added, as a window was open. Scan again:',
    ar: 'لم يُضف لأن نافذة أخرى كانت مفتوحة. امسحه مرة أخرى:',
  },
  selectLineHint: { en: '↑↓ select line', ar: '↑↓ اختيار السطر' },
  typeQuantityHint: { en: 'Tab type qty', ar: 'Tab كتابة الكمية' },
  payByCardHint: { en: 'F7 pay by card', ar: 'F7 دفع بالبطاقة' },
  dealtWith: { en: 'Done (Esc)', ar: 'تم (Esc)' },
  removeLine: { en: 'Remove line', ar: 'حذف السطر' },
  noMatchingCustomer: { en: 'No matching customer found.', ar: 'لم يتم العثور على عميل مطابق.' },
  businessBuyer: { en: 'Tax invoice for a business (B2B)', ar: 'فاتورة ضريبية لمنشأة (B2B)' },
  newBuyerForbidden: {
    en: 'You do not have permission to add a business buyer. Choose a saved customer under Credit, or ask a manager.',
    ar: 'ليست لديك صلاحية إضافة منشأة مشترية. اختر عميلاً مسجلاً من «آجل» أو اطلب ذلك من المدير.',
  },
  saleCompleted: { en: 'Sale completed: ', ar: 'تم البيع: ' },
  ofInvoice: { en: ' — invoice ', ar: ' — فاتورة ' },
} satisfies Record<string, Label>

/**
 * Takes the rate in percent and not as a fraction: 15 gives "VAT included (15%)", while 0.15 would
 * read "0.15%". The number is inserted as it is, without rounding and with the same digits in both
 * languages.
 */
export const vatIncluded = (percent: number): Label => ({
  en: `VAT included (${percent}%)`,
  ar: `الضريبة المشمولة (${percent}%)`,
})
