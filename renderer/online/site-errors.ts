/*
 * Turns a failed request about the ordering site into a text in both languages. errorText unpacks
 * the failure, keeps the wording of a forbidden action, looks the rest up in the table by code,
 * and ends in a general text when nothing fits. The table is also read directly, by siteError for
 * a bare code and by views that need one certain text. Its keys are therefore matched against
 * codes from elsewhere and can't be renamed here alone.
 */
import { toAuthError } from '#bridge/boundary-errors.ts'
import { type Label, labelIn } from '#renderer/ui/language.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'

/** By the code with which the ordering platform or the service refuses. */
export const SITE_ERRORS = {
  SLUG_TAKEN: { en: 'This name is taken, pick another one.', ar: 'هذا الاسم مستخدم، اختر اسمًا آخر.' },
  SLUG_FORMAT: {
    en: '3-40 lowercase letters / digits, dashes only inside.',
    ar: 'الاسم من 3 إلى 40 حرفًا إنجليزيًا صغيرًا أو أرقامًا، ويمكن أن يحتوي شرطة (-) في الوسط.',
  },
  SLUG_RESERVED: {
    en: 'This name is reserved, pick another one.',
    ar: 'هذا الاسم محجوز للنظام، اختر اسمًا آخر.',
  },
  NAME_REQUIRED: {
    en: 'Enter your café name as customers will see it.',
    ar: 'اكتب اسم الكافيه كما سيظهر لعملائك.',
  },
  NO_SITE: {
    en: 'Create your ordering site first ("Ordering site").',
    ar: 'أنشئ موقع طلباتك أولًا من صفحة "موقع الطلبات".',
  },
  NOT_OWNER: { en: 'This site was created from another computer.', ar: 'هذا الموقع أُنشئ من جهاز آخر.' },
  NOT_CONNECTED: {
    en: 'The link to the site is missing. Press "Reconnect orders" and retry.',
    ar: 'الربط مع الموقع مفقود. اضغط "إعادة ربط الطلبات" ثم أعد المحاولة.',
  },
  PLATFORM_UNREACHABLE: {
    en: 'Ordering server unreachable. Check the internet and retry.',
    ar: 'تعذّر الوصول إلى خادم الطلبات. تأكد من الإنترنت ثم أعد المحاولة.',
  },
  RATE_LIMITED: {
    en: 'Too many attempts, wait a minute.',
    ar: 'محاولات كثيرة، انتظر دقيقة ثم أعد المحاولة.',
  },
  PLATFORM_NOT_SET: {
    en: 'This installation does not know the address of the ordering platform yet. Contact support.',
    ar: 'لم يُضبط عنوان منصة الطلبات في هذا البرنامج بعد. تواصل مع الدعم.',
  },
  ACCOUNT_CODE_MISSING: {
    en: 'Enter the code of your ordering account first.',
    ar: 'أدخل كود حسابك في منصة الطلبات أولًا.',
  },
  SECURE_STORAGE_UNAVAILABLE: {
    en: 'Secure storage is not available on this computer, so the link to the site cannot be saved.',
    ar: 'التخزين الآمن غير متاح على هذا الجهاز، فلا يمكن حفظ الربط مع الموقع.',
  },
  PLATFORM_ANSWER_INVALID: {
    en: 'The ordering platform gave an answer that cannot be used. Nothing was changed here. Contact support.',
    ar: 'ردّت منصة الطلبات بإجابة غير صالحة، ولم يتغير شيء هنا. تواصل مع الدعم.',
  },
  PAGE_NOT_OPENED: {
    en: 'This computer could not open the page.',
    ar: 'تعذّر فتح الصفحة على هذا الجهاز.',
  },
  RECEIVED_BY_OTHER_BUSINESS: {
    en: 'The other business of this device receives the orders of this account. Change to it and stop receiving there first, under Settings.',
    ar: 'يستقبل النشاط الآخر على هذا الجهاز طلبات هذا الحساب. انتقل إليه وأوقف الاستقبال هناك أولًا من الإعدادات.',
  },
  SITE_BELONGS_TO_ANOTHER_CUSTOMER: {
    en: 'This site belongs to another customer. Check the customer number of your ordering account.',
    ar: 'هذا الموقع يخص عميلًا آخر. تحقق من رقم العميل في حساب الطلبات.',
  },
} satisfies Record<string, Label>

/**
 * Stands in for failures that have no text fit for a user, so that neither a bare code nor a
 * technical message reaches the screen.
 */
const UNEXPECTED: Label = {
  en: 'Unexpected error, please retry.',
  ar: 'حدث خطأ غير متوقع. أعد المحاولة.',
}

/**
 * Gives undefined for a code without an entry and leaves the fallback to the caller.
 */
export const siteError = (code: string): Label | undefined => labelIn(SITE_ERRORS, code)

/** Why a request about the ordering site failed. */
export function errorText(failure: unknown): Label {
  // For refusals about the site the specific reason travels in the message, while the code says
  // only that validation failed.
  const { code, message } = toAuthError(failure)
  // Worked out before the branches because two of them use it: the forbidden case as it is, the
  // last line only if it is worded.
  const label = refusalLabel(failure)
  // a missing permission, or a browser
  if (code === 'AUTH_FORBIDDEN') return label
  // a refusal that is only a code has it in both languages
  const isWorded = code === 'VALIDATION_FAILED' && label.en !== label.ar
  // The prefix is taken off only at the start, so "ONLINE_SITE:SLUG_TAKEN" is looked up as
  // SLUG_TAKEN, and a message without the prefix is looked up whole. The table comes first, so its
  // text wins over the refusal's own wording. "ONLINE_SITE:HTTP_502" isn't found and isn't worded,
  // so it becomes the general text, and so does a failure with another code, such as
  // DATABASE_UNAVAILABLE.
  return siteError(message.replace(/^ONLINE_SITE:/, '')) ?? (isWorded ? label : UNEXPECTED)
}
