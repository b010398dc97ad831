// What must hold before a step may call the tax authority. The portal shows these texts as they are.
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import { BUILDING_NUMBER, CR_NUMBER, POSTAL_CODE } from '#contract/zatca-onboarding.ts'
import type { EGSState } from '#main/einvoice/index.ts'
import type { zatcaConfigurations } from '../tables.ts'

export const NO_CONFIG = 'إعدادات الربط غير موجودة — أنشئ الجهاز أولًا.'

/**
 * Only the trimmed text is tested. A caller that sends the code on gets no trimmed copy from here.
 */
export const otpProblem = (otp: string): string | undefined =>
  /^\d{6}$/.test(otp.trim()) ? undefined : 'رمز OTP يجب أن يكون 6 أرقام بالضبط كما يظهر في بوابة «فاتورة».'

const NOT_BLANK = /\S/
/**
 * Messages come out in the order of these rows. `as const` keeps the field names literal, which
 * the type below is built from. The form of `invoiceTypes` wants four digits of 0 or 1 with a 1
 * among the first two: '0100' passes, '0011' fails the lookahead and '110' is too short.
 */
const CONFIG_CHECKS = [
  ['vatNumber', SAUDI_VAT_REGEX, 'الرقم الضريبي غير صالح (15 رقمًا يبدأ وينتهي بـ 3).'],
  ['crNumber', CR_NUMBER, 'رقم السجل التجاري مطلوب.'],
  ['buildingNumber', BUILDING_NUMBER, 'رقم المبنى 4 أرقام مطلوب.'],
  ['street', NOT_BLANK, 'اسم الشارع مطلوب.'],
  ['district', NOT_BLANK, 'الحي مطلوب.'],
  ['city', NOT_BLANK, 'المدينة مطلوبة.'],
  ['postalCode', POSTAL_CODE, 'الرمز البريدي 5 أرقام مطلوب.'],
  ['invoiceTypes', /^(?!00)[01]{4}$/, 'أنواع الفواتير غير محددة (ضريبية و/أو مبسطة).'],
] as const

type CheckedConfig = Pick<typeof zatcaConfigurations.$inferSelect, (typeof CONFIG_CHECKS)[number][0]>

/**
 * A null field is tested as an empty text. All failing fields are reported at once, whereas a
 * missing configuration gives the single message.
 */
export const configProblems = (config: CheckedConfig | null | undefined): string[] =>
  config
    ? CONFIG_CHECKS.filter(([field, form]) => !form.test(config[field] ?? '')).map(([, , message]) => message)
    : [NO_CONFIG]

export type GatedStep = 'ccsid' | 'onboard' | 'pcsid' | 'renew'

/** Whether the device has come as far as the step needs, and no further. */
export function orderProblem(step: GatedStep, state: EGSState): string | undefined {
  switch (step) {
    case 'ccsid':
    case 'onboard':
      // The key and the request come first: a state with a production certificate but no key gets
      // this message and not the one below.
      if (!state.privateKey || !state.csr)
        return 'لا يوجد مفتاح وطلب شهادة (CSR) لهذا الجهاز — أنشئ الجهاز من جديد.'
      return state.productionCertificate
        ? 'هذا الجهاز مربوط مسبقًا بشهادة إنتاج. للتجديد استخدم «تجديد الشهادة»، أو فك الربط أولًا.'
        : undefined
    case 'pcsid':
      if (!state.complianceCertificate) return 'الخطوة 1 لم تكتمل: اطلب شهادة الامتثال برمز OTP أولًا.'
      return state.productionCertificate ? 'شهادة الإنتاج صادرة مسبقًا لهذا الجهاز.' : undefined
    case 'renew':
      return state.productionCertificate ? undefined : 'لا توجد شهادة إنتاج لتجديدها — أكمل الربط أولًا.'
    default:
      // A step added to `GatedStep` without a case of its own fails to compile here.
      return step satisfies never
  }
}
