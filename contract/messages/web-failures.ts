/*
 * Pairs an error code with an English and an Arabic text for each failure that has to be worded
 * without an answer from the server. The closing satisfies checks the entries against WebFailure
 * while as const keeps their literal texts, so a missing language or an unknown code fails to
 * compile.
 */
import type { AuthErrorCode } from '../error-payload.ts'

interface WebFailure {
  /**
   * Too coarse to tell the failures apart: answerLost, unansweredYet, unreachable and actionFailed
   * share DATABASE_UNAVAILABLE.
   */
  readonly code: AuthErrorCode
  readonly en: string
  /**
   * Identifies the failure, so it must differ between entries, and a changed wording must also
   * reach whatever compares against it.
   */
  readonly ar: string
}

/**
 * The messages for a browser's call that fails without an error payload. The Arabic text is what is thrown, and the
 * screens recognise the failure by it.
 */
export const webFailures = {
  answerLost: {
    code: 'DATABASE_UNAVAILABLE',
    en: 'The server could not be reached. Check the connection and the invoices before repeating the operation.',
    ar: 'تعذر الاتصال بالخادم. تحقق من الاتصال والفواتير قبل إعادة تنفيذ العملية.',
  },
  unansweredYet: {
    code: 'DATABASE_UNAVAILABLE',
    en: 'The server has not answered yet. Send it again when the connection is back: it is recorded only once.',
    ar: 'لم يصل رد الخادم بعد. أعد الإرسال عند عودة الاتصال، وستُسجّل العملية مرة واحدة فقط.',
  },
  unreachable: {
    code: 'DATABASE_UNAVAILABLE',
    en: 'The server could not be reached. Check the connection and try again.',
    ar: 'تعذر الاتصال بالخادم. تحقق من الاتصال وحاول مجددًا.',
  },
  closedToBrowsers: {
    code: 'AUTH_FORBIDDEN',
    en: 'This operation is not available in a browser.',
    ar: 'هذه العملية غير متاحة عبر المتصفح.',
  },
  tooManyLogins: {
    code: 'AUTH_LOCKED',
    en: 'Too many sign-in attempts. Try again in 15 minutes.',
    ar: 'محاولات دخول كثيرة. حاول بعد 15 دقيقة.',
  },
  tooLarge: {
    code: 'VALIDATION_FAILED',
    en: 'This is too much to send from a browser at once. Choose fewer or smaller files.',
    ar: 'حجم البيانات أكبر مما يمكن إرساله من المتصفح دفعة واحدة. اختر ملفات أقل أو أصغر.',
  },
  printingNotOpened: {
    code: 'VALIDATION_FAILED',
    en: 'The print dialog could not be opened.',
    ar: 'تعذر فتح الطباعة',
  },
  actionFailed: {
    code: 'DATABASE_UNAVAILABLE',
    en: 'The operation could not be completed. Check the data and try again.',
    ar: 'تعذر إتمام العملية. تحقق من البيانات وحاول مجددًا.',
  },
} as const satisfies Record<string, WebFailure>
