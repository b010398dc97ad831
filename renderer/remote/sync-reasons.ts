/*
 * Translates the failure text of a server exchange into a bilingual label. syncReason walks an
 * ordered list of patterns, takes the meaning of the first that fits and appends the original text
 * in brackets. Text that fits no pattern is returned as it is in both languages. The order of the
 * list matters, because the broad patterns at its end also cover codes that have a more exact
 * meaning further up.
 */
import type { Label } from '#renderer/ui/language.ts'

/** What the services' codes mean for the shop. The first that fits counts. */
const REASONS: readonly (readonly [codes: RegExp, meaning: Label])[] = [
  [
    /^(REGISTERED_DEVICE_REQUIRED|SYNC_DEVICE_NOT_REGISTERED|INVALID_DEVICE_SESSION)/,
    {
      en: 'This device is not registered with the server. Contact support.',
      ar: 'هذا الجهاز غير مسجّل لدى الخادم. تواصل مع الدعم.',
    },
  ],
  [
    /^(POS_TOKEN_REJECTED|DELIVERY_AUTH_REQUIRED)/,
    { en: 'Token rejected', ar: 'الرمز مرفوض — أنشئ رمزًا جديدًا من صفحة المطعم' },
  ],
  [
    /^POS_TOKEN_UNREADABLE/,
    {
      en: 'This computer cannot read the stored token. Restart it. If that does not help, connect the orders again.',
      ar: 'تعذّرت قراءة الرمز المحفوظ على هذا الجهاز. أعد تشغيل الجهاز، وإن استمرت المشكلة فأعد ربط الطلبات.',
    },
  ],
  [
    /^CONNECTION_DAMAGED/,
    {
      en: 'The stored connection to the orders server is damaged. Connect the orders again.',
      ar: 'بيانات الربط بخادم الطلبات المحفوظة على هذا الجهاز تالفة. أعد ربط الطلبات.',
    },
  ],
  [
    /^NOT_CONFIGURED/,
    { en: 'Enter the server address and the token first.', ar: 'أدخل رابط الخادم والرمز أولًا.' },
  ],
  [
    /^(UNTRUSTED_DELIVERY_SERVER|INSECURE_BASE_URL)/,
    { en: 'This server address is not allowed.', ar: 'عنوان هذا الخادم غير مسموح به.' },
  ],
  [
    /^PAYMENT_METHOD_REQUIRES_REVIEW/,
    {
      en: 'Paid online, but neither in cash nor by card: say on the orders page how it counts.',
      ar: 'دُفع أونلاين بغير النقد أو البطاقة: حدّد نوع الدفعة من صفحة الطلبات.',
    },
  ],
  [
    /^HISTORICAL_ORDER_REQUIRES_RECONCILIATION/,
    { en: 'The platform wants this order checked by hand.', ar: 'تطلب المنصة مراجعة هذا الطلب يدويًا.' },
  ],
  [
    /^ORDER_CHANGED_AFTER_INVOICE/,
    {
      en: 'The customer changed the order after its invoice. Settle the difference on the orders page.',
      ar: 'غيّر العميل الطلب بعد فاتورته. سوِّ الفرق من صفحة الطلبات.',
    },
  ],
  [
    /^ORDER_CANCELLED_AFTER_INVOICE/,
    {
      en: 'The order was cancelled after its invoice. Return the invoice, then confirm it on the orders page.',
      ar: 'أُلغي الطلب بعد فاتورته. أرجع الفاتورة ثم أكّد ذلك في صفحة الطلبات.',
    },
  ],
  [
    /^ORDER_PAID_TWICE/,
    {
      en: 'The customer paid here and online. Give one payment back, then confirm it on the orders page.',
      ar: 'دفع العميل هنا وأونلاين. أعد إليه إحدى الدفعتين ثم أكّد ذلك في صفحة الطلبات.',
    },
  ],
  [
    /^ORDER_OF_OTHER_DEVICE/,
    {
      en: 'Another device has the order, but its cash was taken here. Settle it on the orders page.',
      ar: 'الطلب لدى جهاز آخر، لكن نقده استُلم هنا. سوِّ ذلك من صفحة الطلبات.',
    },
  ],
  [
    /^PLATFORM_USER_DISABLED/,
    {
      en: 'Its sale is not recorded: the user "online-platform" is disabled. Re-enable it under Users.',
      ar: 'لم يُسجَّل بيعه: المستخدم «online-platform» معطّل. أعد تفعيله من صفحة المستخدمين.',
    },
  ],
  [
    /^SALE_REFUSED/,
    {
      en: 'Its sale could not be recorded. This is tried again; if it lasts, contact support.',
      ar: 'تعذّر تسجيل بيعه، وستُعاد المحاولة. إن استمر ذلك فتواصل مع الدعم.',
    },
  ],
  [
    /^(ONLINE_ORDER_VALIDATION|UN(SUPPORTED|CONFIRMED)_DELIVERY_EVENT|DELIVERY_TENANT_MISMATCH)/,
    {
      en: 'The order came with data that cannot be used. Look it up on the platform.',
      ar: 'وصل الطلب ببيانات لا يمكن استخدامها. راجعه في المنصة.',
    },
  ],
  [
    /^(SYNC_TIMEOUT|SYNC_NETWORK|DELIVERY_CONNECTION_FAILED|DELIVERY_UNAVAILABLE)|ECONN|ENOTFOUND|EAI_AGAIN|timeout/,
    {
      en: 'The server cannot be reached. This is tried again.',
      ar: 'تعذّر الوصول إلى الخادم، وستُعاد المحاولة.',
    },
  ],
  [
    /_HTTP_|^(SYNC_RATE_LIMITED|SYNC_BAD_RESPONSE|PAGINATION_|UNSUPPORTED_|INVALID_|DELIVERY_)/,
    {
      en: 'The server gives no proper answer. If this lasts, contact support.',
      ar: 'لا يرد الخادم ردًا صحيحًا. إن استمر ذلك فتواصل مع الدعم.',
    },
  ],
]

/** Why an exchange with a server has failed: in plain words, with the code for support. */
export function syncReason(failure: string): Label {
  // Order decides between overlapping patterns. INVALID_DEVICE_SESSION fits the first entry and
  // also INVALID_ in the last one; find stops at the first, so the shop reads that the device is
  // not registered. A new specific code must therefore stand above the general entries. Most
  // patterns are tied to the start of the text, but ECONN, timeout and _HTTP_ are found anywhere
  // in it, as in "Request timeout after 10000 ms". The empty array lets the destructuring work
  // when nothing fits.
  const [, meaning] = REASONS.find(([codes]) => codes.test(failure)) ?? []
  // Free text from a server has no translation, so both languages carry the same words and no code
  // is appended. An empty failure ends here too.
  if (!meaning) return { en: failure, ar: failure }
  // The two invisible characters isolate the code as left-to-right text. Without them its
  // punctuation and digits could change places inside the Arabic sentence.
  const code = `(\u2066${failure}\u2069)`
  // The whole failure is appended, not just the part that matched, so details after the code, such
  // as a host and port, remain readable for support.
  return { en: `${meaning.en} ${code}`, ar: `${meaning.ar} ${code}` }
}
