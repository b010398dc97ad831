/** The portal is Arabic in both languages, as the tax authority's own is. */
export const portal = {
  title: 'بوابة الفوترة الإلكترونية (ZATCA)',
  loading: 'جارٍ تحميل حالة الربط…',
  refresh: 'Refresh status',
  retry: 'إعادة المحاولة',
  statusFailed: 'تعذّر تحميل حالة الربط',
  setupTitle: 'ربط البرنامج بالفوترة الإلكترونية (المرحلة الثانية)',
  setupText:
    'أدخل بيانات منشأتك كما في السجل التجاري والعنوان الوطني، ثم اربط الجهاز برمز OTP من بوابة فاتورة.',
  environment: 'البيئة',
  totalInvoices: 'إجمالي الفواتير',
  pending: 'بانتظار الإرسال',
  counter: 'عداد الفواتير (ICV)',
  linkAgain: 'إعادة ربط هذا الجهاز',
  unlink: 'فك ربط الجهاز',
  unlinking: 'جارٍ فك الربط…',
  unlinkHint: 'Deactivate this device and reset configuration (invoice records are kept)',
  unlinkQuestion: {
    en: 'Unlink this device from ZATCA? The EGS device will be deactivated, its secrets removed, and configuration reset. Submitted invoice records are kept.',
    ar: 'إلغاء ربط هذا الجهاز؟ سيُعطَّل الجهاز وتُحذف أسراره ويُصفَّر الإعداد، مع بقاء سجل الفواتير.',
  },
  unlinkStrands: 'فواتير بانتظار الإرسال: {count}. لن تُرسل إلى الهيئة بعد فك الربط، فأرسلها أولًا.',
} as const

/**
 * Shared by the two gateway obstacles, because the user's way on is the same for both: generate no
 * OTP yet and contact the supplier. Only their titles tell them apart.
 */
const NO_GATEWAY =
  'لا يستطيع البرنامج الاتصال بالهيئة قبل ضبط عنوان خادمها، فلا تولّد رمز OTP الآن. تواصل مع مزوّد البرنامج.'

/**
 * obstaclesOf looks up `keyProblem` and `gatewayProblem` here by name, so each problem needs an
 * entry under exactly that name. A problem of each kind can show at once, and Obstacles uses the
 * title as its React key, so titles must differ. Entries without `en` are drawn in Arabic only.
 * The advice has to agree with canLinkAnew: 'lost' and 'unreadable' tell the user to link again,
 * which it permits, while 'locked' says that an OTP is of no use and warns against unlinking.
 */
export const obstacles = {
  not_set: { title: 'عنوان خادم الهيئة غير مضبوط', text: NO_GATEWAY },
  invalid: { title: 'عنوان خادم الهيئة غير صالح', text: NO_GATEWAY },
  lost: {
    title: 'مفاتيح الفوترة مفقودة أو تالفة على هذا الجهاز',
    text: 'لا يمكن توقيع أي فاتورة حتى يُربط هذا الجهاز من جديد. ما يُباع قبل ذلك تصدر فواتيره الإلكترونية وتُرسل تلقائيًا بعد الربط.',
    en: 'The e-invoicing keys on this computer are missing or damaged. No invoice can be signed until this computer is linked again. The e-invoices of what is sold meanwhile follow by themselves.',
  },
  unreadable: {
    title: 'تعذّرت قراءة ملف مفاتيح الفوترة من القرص',
    text: 'لا تُوقَّع الفواتير ما دام الملف غير مقروء. أعد تشغيل الجهاز أولًا، وإن استمرت المشكلة فأعد ربط هذا الجهاز من هنا. ما يُباع قبل ذلك تصدر فواتيره الإلكترونية وتُرسل تلقائيًا بعد الربط.',
    en: 'The file with the e-invoicing keys cannot be read from the disk. Restart the computer first. If that does not help, link this computer again here. The e-invoices of what is sold meanwhile follow by themselves.',
  },
  locked: {
    title: 'مفاتيح الفوترة مقفلة',
    text: 'لا تُوقَّع الفواتير ولا يفيد رمز OTP ما دامت المفاتيح غير مقروءة. أعد تشغيل الجهاز وسجّل الدخول إليه بالمستخدم نفسه الذي ربطه، وإن استمرت المشكلة فسيجد المسؤول الحل في صفحة الإعدادات. لا تفك الربط قبل ذلك.',
    en: 'The e-invoicing keys are locked, so no invoice is signed. Restart the computer, and sign in to it as the user who linked it. If that does not help, an administrator finds the way on under Settings. Do not unlink before that.',
  },
} as const

/**
 * `as const` keeps the keys and texts as exact types, so a misspelt tab name fails to compile
 * where these labels are read.
 */
export const tabLabels = {
  overview: 'نظرة عامة',
  device: 'الجهاز',
  onboarding: 'الربط',
  invoices: 'الفواتير والمتابعة',
  queue: 'الطابور',
  log: 'سجل الربط',
} as const
