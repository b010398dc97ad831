/*
 * Holds the English and Arabic texts of the ordering site pages. Most are the same for each
 * business and are read by name from one table. The two that speak of the business itself come in
 * a store and a café version, and textsFor picks the set by track. Nothing is translated here: a
 * reader passes the chosen Label to its own translate function, so both languages travel together
 * until a component renders.
 */
import type { BusinessTrack } from '#contract/business-track.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * Some texts depend on others or on how the pages behave, so they have to change together. The
 * texts that tell users to press "Reconnect orders" or to go to "Ordering site" quote labels from
 * this table, in both languages. loginTitle and creatingTakesTime tell the user that the login is
 * shown once. adminAccount and menuPublished end in a colon and a space, so a value can follow
 * directly; trimming them would run the two together.
 */
export const site = {
  overline: { en: 'Online', ar: 'الطلب أونلاين' },
  orderingSite: { en: 'Ordering site', ar: 'موقع الطلبات' },
  voiceSystem: { en: 'Voice system', ar: 'النظام الصوتي' },
  siteDescription: {
    en: 'Your customers order on a site of your own, and you receive the orders here.',
    ar: 'يطلب عملاؤك من موقع خاص بك، وتستقبل طلباتهم هنا.',
  },
  voiceDescription: {
    en: 'Your customers call you from their table or their car.',
    ar: 'يتصل بك عملاؤك من طاولاتهم أو سياراتهم.',
  },
  loading: { en: 'Loading…', ar: 'جارٍ التحميل…' },
  copy: { en: 'Copy', ar: 'نسخ' },
  copied: { en: 'Copied', ar: 'نُسخ' },

  loginTitle: {
    en: 'Your site admin login — save it now, it will not be shown again',
    ar: 'بيانات دخول لوحة إدارة موقعك — احفظها الآن، لن تظهر مرة أخرى',
  },
  username: { en: 'Username', ar: 'اسم المستخدم' },
  password: { en: 'Password', ar: 'كلمة المرور' },
  loginSaved: { en: 'I saved it', ar: 'حفظتها' },

  voiceNeedsSite: {
    en: 'The voice system runs on your ordering site. Create it first in "Ordering site".',
    ar: 'النظام الصوتي يعمل من موقع طلباتك. أنشئ الموقع أولًا من صفحة "موقع الطلبات".',
  },
  askManager: {
    en: 'Ask the app manager to create it here.',
    ar: 'اطلب من مدير البرنامج إنشاءه من هذه الصفحة.',
  },

  createTitle: { en: 'Create your ordering site', ar: 'أنشئ موقع طلباتك' },
  createHint: {
    en: 'Pick the name used in the link — it can only be changed later through support.',
    ar: 'اختر الاسم الذي يظهر في الرابط — لا يمكن تغييره لاحقًا إلا عن طريق الدعم.',
  },
  siteAddress: { en: 'Your site address', ar: 'رابط موقعك' },
  checking: { en: 'Checking…', ar: 'جارٍ التحقق…' },
  available: { en: 'Available', ar: 'الاسم متاح' },
  create: { en: 'Create my site', ar: 'إنشاء موقعي' },
  creating: { en: 'Creating…', ar: 'جارٍ إنشاء الموقع…' },
  creatingTakesTime: {
    en: 'This can take two minutes, because the menu is published too. Stay on this page: it shows your login once.',
    ar: 'قد يستغرق ذلك دقيقتين لأن المنيو يُنشر أيضًا. ابقَ في هذه الصفحة: ستظهر فيها بيانات الدخول مرة واحدة.',
  },

  hasSite: { en: 'Does this account have a site already?', ar: 'هل لهذا الحساب موقع بالفعل؟' },

  voiceCalls: { en: 'Voice calls', ar: 'استقبال المكالمات الصوتية' },
  voiceHint: {
    en: 'Open the calls screen — it opens signed in, no password. When a customer calls from a table or a car the call appears here; a headset with a microphone is needed.',
    ar: 'افتح شاشة المكالمات — تفتح جاهزة بدون كلمة مرور. عندما يتصل عميل من طاولته أو سيارته تظهر المكالمة هنا، وتحتاج سماعة وميكروفون.',
  },
  openCalls: { en: 'Open the calls screen', ar: 'افتح شاشة المكالمات' },

  tablesBadge: { en: 'Tables & QR', ar: 'طاولات وQR' },
  voiceBadge: { en: 'Voice', ar: 'نظام صوتي' },
  open: { en: 'Open', ar: 'افتح' },
  otherSites: { en: 'Other sites on this device', ar: 'مواقع أخرى على هذا الجهاز' },
  bind: { en: 'Bind the current code to this site', ar: 'اربط الكود الحالي بهذا الموقع' },
  bound: {
    en: 'The current code is now bound to this site.',
    ar: 'تم ربط الكود الحالي بهذا الموقع.',
  },
  tables: { en: 'Tables & QR codes', ar: 'الطاولات ورموز QR' },
  admin: { en: 'Site admin', ar: 'لوحة إدارة الموقع' },
  adminAccount: { en: 'Admin account: ', ar: 'حساب لوحة الإدارة: ' },
  menuPublished: { en: 'Menu published: ', ar: 'آخر نشر للمنيو: ' },
  menuNotPublished: { en: 'The menu is not on the site yet.', ar: 'المنيو لم يُنشر على الموقع بعد.' },
  publishing: {
    en: 'Publishing the menu… With many photos this can take a few minutes.',
    ar: 'جارٍ نشر المنيو… قد يستغرق ذلك بضع دقائق إذا كانت الصور كثيرة.',
  },
  publish: { en: 'Sync menu to the site', ar: 'مزامنة المنيو مع الموقع' },
  newPassword: { en: 'New admin password', ar: 'كلمة مرور جديدة للوحة الإدارة' },
  reconnect: { en: 'Reconnect orders', ar: 'إعادة ربط الطلبات' },

  account: { en: 'Ordering account', ar: 'حساب الطلبات' },
  accountHint: {
    en: 'Your site belongs to your account on the ordering platform. Enter the code that you were given for it.',
    ar: 'موقعك تابع لحسابك في منصة الطلبات. أدخل الكود الذي استلمته لهذا الحساب.',
  },
  accountCode: { en: 'Account code', ar: 'كود الحساب' },
  customerNumber: { en: 'Customer number', ar: 'رقم العميل' },
  customerNumberHint: {
    en: 'Optional. It lets you keep your site when your account gets a new code.',
    ar: 'اختياري. به تحتفظ بموقعك عندما يتغير كود حسابك.',
  },
} satisfies Record<string, Label>

/**
 * The texts that differ by kind of business. Both sets are typed with it, so a field added here
 * fails to compile until the store and the café each have a text for it.
 */
interface TrackTexts {
  /**
   * Labels the name that customers will see, so it names the kind of business and says who reads
   * it.
   */
  readonly nameField: Label
  /**
   * Tells where orders from the shared link turn up in the app, which differs between the two: a
   * store finds them in Incoming orders, a café in Orders and the kitchen.
   */
  readonly shareHint: Label
}

/**
 * Leaves out tables and the kitchen, which the café's hint mentions.
 */
const STORE: TrackTexts = {
  nameField: { en: 'Store name (shown to customers)', ar: 'اسم المتجر كما يراه عملاؤه' },
  shareHint: {
    en: 'Share this link. Orders from it appear automatically in Incoming orders.',
    ar: 'ضع هذا الرابط في حساباتك. الطلبات التي تصل منه تظهر تلقائيًا في "الطلبات الواردة" داخل البرنامج.',
  },
}
/**
 * Also serves as the fallback, so its words are what users read while no track is known.
 */
const CAFE: TrackTexts = {
  nameField: { en: 'Café name (shown to customers)', ar: 'اسم الكافيه كما يراه عملاؤك' },
  shareHint: {
    en: 'Share this link and put it on your tables. Orders from it appear automatically in Orders and the kitchen.',
    ar: 'ضع هذا الرابط في حساباتك وعلى طاولاتك. الطلبات التي تصل منه تظهر تلقائيًا في "الطلبات" والمطبخ داخل البرنامج.',
  },
}

/**
 * Only "retail" gets the store texts. Each other track, and null, gets the café texts, so a new
 * track reads as a café until it is given a case here. The result is one of two shared constants
 * and not a copy.
 */
export const textsFor = (track: BusinessTrack | null): TrackTexts => (track === 'retail' ? STORE : CAFE)
