/**
 * Holds the Arabic texts of the set-up and the linking, and the choices of the form's two selects.
 * More than wording hangs on these tables: the keys of `setupFields` name the form's text fields,
 * and each option's `value` is what the form stores and sends. `as const` keeps them literal, so
 * the types in `device-form.ts` follow a change made here.
 */
export const setup = {
  company: 'بيانات المنشأة (تظهر في كل فاتورة)',
  address: 'العنوان الوطني للمنشأة',
  device: 'الجهاز',
  environment: 'البيئة',
  invoiceType: 'أنواع الفواتير',
  create: 'إنشاء الجهاز ومتابعة الربط',
  creating: 'جارٍ إنشاء الجهاز...',
} as const

/**
 * `entry` does more than pick a keyboard: the form also runs such a field's text through
 * `toAsciiDigits`. Leave it out for free text, which then follows the direction around it.
 */
export interface SetupField {
  readonly label: string
  readonly placeholder?: string
  readonly hint?: string
  /** Both are typed from left to right; digits also get the numeric keyboard. */
  readonly entry?: 'latin' | 'digits'
}

/**
 * `satisfies` checks the entries but keeps their exact keys; annotated as a `Record<string,
 * SetupField>`, `TextName` would widen to any string. `crNumber` is 'latin' and not 'digits'
 * because its rule admits English letters too, which a numeric keyboard may not offer.
 */
export const setupFields = {
  organizationName: { label: 'اسم المنشأة القانوني', placeholder: 'مؤسسة ... التجارية' },
  vatNumber: { label: 'الرقم الضريبي', placeholder: '3xxxxxxxxxxxxx3', entry: 'digits' },
  crNumber: {
    label: 'رقم السجل التجاري',
    placeholder: '1010xxxxxx',
    entry: 'latin',
    hint: 'إلزامي لدى الهيئة (BR-KSA-08) — سجل الفرع الذي تصدر منه الفواتير',
  },
  branchName: { label: 'اسم الفرع', placeholder: 'الفرع الرئيسي' },
  buildingNumber: { label: 'رقم المبنى', placeholder: '1234', entry: 'digits' },
  street: { label: 'الشارع', placeholder: 'طريق الملك فهد' },
  district: { label: 'الحي', placeholder: 'العليا' },
  city: { label: 'المدينة', placeholder: 'الرياض' },
  postalCode: { label: 'الرمز البريدي', placeholder: '12211', entry: 'digits' },
  location: {
    label: 'الموقع المختصر',
    placeholder: 'RRRD2929',
    entry: 'latin',
    hint: 'العنوان المختصر من العنوان الوطني',
  },
  commonName: { label: 'اسم الجهاز (Common Name)', entry: 'latin' },
} as const satisfies Record<string, SetupField>

/**
 * A new device starts on 'production', so the two trial environments have to be chosen on purpose.
 */
export const ENVIRONMENT_OPTIONS = [
  { value: 'production', text: 'التشغيل الفعلي (Core)' },
  { value: 'simulation', text: 'المحاكاة (Simulation)' },
  { value: 'sandbox', text: 'بيئة المطوّرين (Developer portal) — للتجربة فقط' },
] as const

/**
 * The first digit switches standard tax invoices on, the second simplified ones: '1100' is both,
 * '0100' only simplified. They have to stay strings, as a number would lose the leading zero.
 */
export const INVOICE_TYPE_OPTIONS = [
  { value: '1100', text: 'ضريبية (B2B) + مبسطة (B2C)' },
  { value: '1000', text: 'ضريبية فقط' },
  { value: '0100', text: 'مبسطة فقط' },
] as const

/**
 * `production` and `compliance` are looked up by the certificate's type in `OnboardingTab`, so
 * these two keys must match the types. `otpSource` and `otpWay` are the halves of one sentence,
 * with the portal's address between them.
 */
export const onboarding = {
  steps: 'خطوات الربط',
  blocked: 'لا يمكن المتابعة الآن',
  firstStep: 'الخطوة 1: شهادة الامتثال (CCSID)',
  sandboxOtp: 'بيئة المطوّرين: أي رمز يُقبل (مثل 608417).',
  otpSource: 'ادخل بوابة فاتورة',
  otpWay: '← إضافة جهاز/وحدة فوترة ← ولّد رمز OTP وأدخله هنا خلال ساعة.',
  otp: 'رمز OTP',
  otpMissing: 'أدخل رمز OTP',
  requestCompliance: 'طلب شهادة الامتثال',
  requestingCompliance: 'جارٍ طلب شهادة الامتثال...',
  complianceFailed: 'تعذّر طلب شهادة الامتثال',
  secondStep: 'الخطوة 2: فحوصات المطابقة وشهادة الإنتاج (PCSID)',
  secondStepText: 'صدرت شهادة الامتثال. سيجري البرنامج فحوصات المطابقة للأنواع الستة ثم يطلب شهادة الإنتاج.',
  requestProduction: 'إجراء الفحوصات وطلب شهادة الإنتاج',
  requestingProduction: 'جارٍ الفحص وطلب شهادة الإنتاج...',
  productionFailed: 'تعذّر طلب شهادة الإنتاج',
  complete: 'اكتمل الربط',
  completeText: 'الجهاز مربوط بشهادة الإنتاج. الفواتير تُرسل للهيئة تلقائيًا.',
  certificate: 'تفاصيل الشهادة',
  type: 'النوع',
  production: 'إنتاج (PCSID)',
  compliance: 'امتثال (CCSID)',
  issuedOn: 'تاريخ الإصدار',
  expiresOn: 'تاريخ الانتهاء',
} as const
