/*
 * Table tests for the three pure checks that run before an onboarding step. Each row pairs an
 * input with its verdict, so no device, database or gateway is involved.
 */
import { expect, test } from 'vitest'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { configProblems, orderProblem, otpProblem } from './gate-checks.ts'

// Blanks around the code are trimmed but an inner one is refused. The Arabic-Indic digits fail
// because `\d` matches only 0 to 9 in JavaScript.
test.each([
  ['123456', true],
  [' 123456 ', true],
  ['12345', false],
  ['1234567', false],
  ['123 456', false],
  ['١٢٣٤٥٦', false],
])('the one-time password "%s" passes: %s', (otp, passes) => expect(!otpProblem(otp)).toBe(passes))

// The expected fields stand in the order of the checks, since `toEqual` compares the lists item by
// item.
test.each([
  [{ invoiceTypes: '1000' }, []],
  [{ invoiceTypes: '0100' }, []],
  [{ invoiceTypes: '0011' }, ['أنواع الفواتير']],
  [{ invoiceTypes: '110' }, ['أنواع الفواتير']],
  [{ vatNumber: '310122393500004', crNumber: '10-10' }, ['الرقم الضريبي', 'السجل التجاري']],
  [
    { buildingNumber: '123', street: ' ', district: null, city: '', postalCode: '1221' },
    ['رقم المبنى', 'الشارع', 'الحي', 'المدينة', 'الرمز البريدي'],
  ],
])('a configuration with %o is refused for %o', (changes, fields) =>
  expect(configProblems({ ...TEST_DEVICE_FORM, invoiceTypes: '1100', ...changes })).toEqual(
    fields.map(field => expect.stringContaining(field)),
  ),
)

const created = { privateKey: 'key', csr: 'csr' }
const started = { ...created, complianceCertificate: 'ccsid' }
const onboarded = { ...started, productionCertificate: 'pcsid' }

// An undefined problem is turned into 'passes', so one column holds both outcomes.
test.each([
  ['ccsid', created, 'passes'],
  ['ccsid', started, 'passes'],
  ['onboard', onboarded, 'مربوط مسبقًا'],
  ['ccsid', { productionCertificate: 'pcsid' }, 'لا يوجد مفتاح'],
  ['pcsid', created, 'الخطوة 1 لم تكتمل'],
  ['pcsid', started, 'passes'],
  ['pcsid', onboarded, 'صادرة مسبقًا'],
  ['renew', started, 'لا توجد شهادة إنتاج'],
  ['renew', onboarded, 'passes'],
] as const)('the step %s on %o: %s', (step, state, verdict) =>
  expect(orderProblem(step, state) ?? 'passes').toContain(verdict),
)
