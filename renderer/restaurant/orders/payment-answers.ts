/*
 * Words the question of how money already paid online should be recorded, and the possible
 * answers. PaymentQuestion shows paidByLabel and HOW_IT_COUNTS as text and puts the label of each
 * answer on a button, which reports the chosen key.
 */
import { isolated } from '#common/unicode-text.ts'
import type { CountPaymentInput } from '#contract/online.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Question } from './order-questions.ts'

/**
 * Taken from the contract's input type, so the keys below are the very values that can be sent.
 */
export type CountsAs = CountPaymentInput['countsAs']

/** `method` is empty if the platform names none. */
export const paidByLabel = (method: string): Label =>
  method === ''
    ? { en: 'Paid online, without a payment method', ar: 'دُفع أونلاين دون ذكر طريقة الدفع' }
    : { en: `Paid online by ${isolated(method)}`, ar: `دُفع أونلاين عبر ${isolated(method)}` }

/**
 * Shown even to users who may not answer, for whom PaymentQuestion leaves out the buttons.
 */
export const HOW_IT_COUNTS: Label = {
  en: 'No invoice yet. How does this money count?',
  ar: 'لم تصدر الفاتورة بعد. كيف يُسجَّل هذا المبلغ؟',
}

/**
 * Has the shape of Question, so a chosen answer can be confirmed like the other order actions. The
 * Record type requires wording for each way of counting.
 */
export const PAYMENT_ANSWERS: Readonly<Record<CountsAs, Question>> = {
  card: {
    label: common.card,
    title: { en: 'Record it as a card payment?', ar: 'تسجيله كدفع بالبطاقة؟' },
    description: {
      en: 'The order gets its invoice now. From now on, orders paid this way are recorded as card payments by themselves.',
      ar: 'ستصدر فاتورة هذا الطلب الآن. ومن الآن تُسجَّل الطلبات المدفوعة بالطريقة نفسها تلقائيًا كدفع بالبطاقة.',
    },
  },
  cash: {
    label: common.cash,
    title: { en: 'Record it as cash in the drawer?', ar: 'تسجيله كنقد في الدرج؟' },
    description: {
      en: 'The order gets its invoice now. This counts for this order only: you will be asked again about the next one paid this way.',
      ar: 'ستصدر فاتورة هذا الطلب الآن. يسري ذلك على هذا الطلب وحده، وسيُطرح السؤال مجددًا عند الطلب التالي المدفوع بالطريقة نفسها.',
    },
  },
  'by hand': {
    label: { en: 'Sold by hand', ar: 'بيع يدويًا' },
    title: { en: 'Was this order sold by hand?', ar: 'هل بيع هذا الطلب يدويًا؟' },
    description: {
      en: 'No invoice is made for it. Confirm it only if its sale was entered at the register.',
      ar: 'لن تصدر له فاتورة. أكّد ذلك فقط إذا أُدخلت عملية بيعه في نقطة البيع.',
    },
  },
}
