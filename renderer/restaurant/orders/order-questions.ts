/*
 * Defines the confirmations that stand before actions which are hard to take back, each as a
 * button label, a title and an explanation in both languages. The entries only hold text:
 * QuestionDialog shows one and passes on the yes or no, and what happens after a yes is decided
 * elsewhere.
 */
import type { Label } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'

/** What somebody must confirm before it is done. */
export interface Question {
  /** Of the button that does it. */
  readonly label: Label
  readonly title: Label
  /**
   * Tells the consequences, so it has to change along with what the action does.
   */
  readonly description: Label
  /**
   * When absent, QuestionDialog takes it as false.
   */
  readonly isDestructive?: boolean
}

/**
 * The keys stay exact because of satisfies, so callers can name a question and have it checked.
 * Where a label comes from orderLabels, the button on the card and the one that confirms read the
 * same. Only replaceCart and noPayment are marked destructive: the first empties a cart in
 * progress, the second closes an order without money.
 */
export const orderQuestions = {
  replaceCart: {
    label: { en: 'Replace the cart', ar: 'استبدال السلة' },
    title: { en: 'Replace the sale in progress?', ar: 'استبدال عملية البيع الجارية؟' },
    description: {
      en: 'The register has items that are not paid yet. Opening this order removes them from the cart.',
      ar: 'في نقطة البيع أصناف لم تُدفع بعد. فتح هذا الطلب يحذفها من السلة.',
    },
    isDestructive: true,
  },
  settle: {
    label: orderLabels.settled,
    title: { en: 'Is the difference settled?', ar: 'هل سُوّي الفرق؟' },
    description: {
      en: 'Nothing is sold or paid back by itself. Do what the order says first, and confirm it here.',
      ar: 'لا يُباع شيء ولا يُعاد أي مبلغ تلقائيًا. نفّذ المكتوب على الطلب أولًا، ثم أكّد ذلك هنا.',
    },
  },
  noCashTaken: {
    label: orderLabels.noCashTaken,
    title: { en: 'Was no cash taken for this order?', ar: 'ألم يُستلم نقد عن هذا الطلب؟' },
    description: {
      en: 'Its sale then counts as paid online, and the drawer is expected to hold that much less.',
      ar: 'عندها تُحسب عملية البيع مدفوعة أونلاين، ويقل النقد المتوقع في الدرج بقدرها.',
    },
  },
  paidElsewhere: {
    label: orderLabels.paidElsewhere,
    title: { en: 'Was this order paid elsewhere?', ar: 'هل دُفع هذا الطلب بطريقة أخرى؟' },
    description: {
      en: 'No invoice is made for it. What is still to be made stays with the kitchen. Confirm it only if the money is already recorded, as after a sale entered at the register by hand.',
      ar: 'لن تصدر له فاتورة، وما لم يُحضَّر بعد يبقى لدى المطبخ. أكّد ذلك فقط إذا كان المبلغ مسجلًا بالفعل، كما في عملية بيع أُدخلت يدويًا في نقطة البيع.',
    },
  },
  noPayment: {
    label: orderLabels.noPayment,
    title: { en: 'Close this order without payment?', ar: 'إغلاق هذا الطلب بدون دفع؟' },
    description: {
      en: 'The customer cancelled it after it was handed over. It leaves the list, and no invoice is made for it.',
      ar: 'ألغاه العميل بعد تسليمه. سيخرج من القائمة ولن تصدر له فاتورة.',
    },
    isDestructive: true,
  },
} satisfies Record<string, Question>
