/*
 * Holds the English and Arabic wording of the new-purchase form. It covers the names and hints of
 * fields, the faults that keep a draft from being complete, and the messages for a purchase whose
 * outcome was unclear. It is plain data without logic: the form's components look an entry up by
 * key and pass it to `t`, which they get from `useT`.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry is a `Label` but keeps the exact keys, so a misspelled key
 * fails to compile where it is used. `{name}` marks the place of the product's name and must stay
 * the same in both languages. The limits (a quantity of 1 to 10,000, 500 lines, 10 payments, 0 to
 * 100 percent) are written out as text here, so a limit that changes elsewhere has to be changed
 * in both languages too.
 */
export const newPurchase = {
  recovery: { en: 'Input VAT recovery', ar: 'أهلية خصم ضريبة المدخلات' },
  recoveryUnchosen: { en: 'Select based on invoice and use', ar: 'حدد حسب الفاتورة والاستخدام' },
  fullyRecoverable: { en: 'Fully recoverable', ar: 'قابلة للخصم بالكامل' },
  notRecoverable: { en: 'Non-recoverable, capitalized into cost', ar: 'غير قابلة للخصم — تضاف للتكلفة' },
  partialRecovery: {
    en: 'Recovery percentage for partial eligibility',
    ar: 'نسبة الخصم المؤهلة (%) عند الاسترداد الجزئي',
  },
  percentage: { en: 'or in %', ar: 'أو بالنسبة %' },
  producedAt: { en: 'Production date', ar: 'تاريخ الإنتاج' },
  expiresAt: { en: 'Expiry date', ar: 'تاريخ الانتهاء' },
  batchNumber: { en: 'Batch / lot no. (optional)', ar: 'رقم التشغيلة (اختياري)' },
  beforeVat: { en: 'Before VAT', ar: 'قبل الضريبة' },
  removeLine: { en: 'Remove line', ar: 'حذف البند' },
  searchPlaceholder: { en: 'Name, SKU or barcode, then Enter', ar: 'الاسم أو الرمز أو الباركود، ثم Enter' },
  noProductFound: { en: 'No matching product.', ar: 'لا يوجد منتج مطابق.' },
  notAdded: { en: 'Not added:', ar: 'لم يُضف:' },
  noLines: {
    en: 'Search for a product to add it. Enter goes on to the next field.',
    ar: 'ابحث عن منتج لإضافته. ينقلك مفتاح Enter إلى الحقل التالي.',
  },
  extraCosts: { en: 'Extra costs with VAT', ar: 'التكاليف الإضافية وضريبتها' },

  expiryMissing: {
    en: 'Expiry date is required for “{name}”.',
    ar: 'تاريخ الانتهاء مطلوب للصنف «{name}» (له تاريخ صلاحية).',
  },
  recoveryMissing: {
    en: 'Choose the input VAT recovery of “{name}”.',
    ar: 'حدد أهلية استرداد ضريبة المدخلات للصنف «{name}».',
  },
  quantityInvalid: {
    en: 'The quantity of “{name}” must be a whole number from 1 to 10,000.',
    ar: 'كمية الصنف «{name}» عدد صحيح من 1 إلى 10,000.',
  },
  priceMissing: {
    en: 'Enter the price of “{name}”, or 0 if it was free.',
    ar: 'أدخل سعر الصنف «{name}»، أو 0 إن كان مجانيًا.',
  },
  recoveryInvalid: { en: 'Enter a percentage from 0 to 100.', ar: 'أدخل نسبة من 0 إلى 100.' },
  tooManyLines: { en: 'An invoice has at most 500 lines.', ar: 'لا تزيد بنود الفاتورة على 500 بند.' },
  tooManyPayments: { en: 'An invoice has at most 10 payments.', ar: 'لا تزيد دفعات الفاتورة على 10 دفعات.' },

  mayBeRecorded: {
    en: 'The purchase may have been recorded. Press “Complete purchase” again without changing anything: it will not be recorded twice. If it is in the list already, clear the form.',
    ar: 'ربما سُجّلت الفاتورة. اضغط «إتمام الشراء» مرة أخرى دون تغيير شيء، فلن تُسجَّل مرتين. وإن كانت في القائمة فأفرغ النموذج.',
  },
  recordedEarlier: {
    en: 'This purchase was recorded at an earlier attempt, without the changes made since. You will find it in the list.',
    ar: 'سُجّلت هذه الفاتورة في محاولة سابقة دون التعديلات التي تلتها، وتجدها في القائمة.',
  },
  clearAndShowList: { en: 'Clear the form and show the list', ar: 'إفراغ النموذج وعرض القائمة' },
} satisfies Record<string, Label>
