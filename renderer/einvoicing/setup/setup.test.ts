/*
 * Tests the form's rules, the prefilling and the error hints as plain functions, without rendering
 * anything. The field cases start from `FILLED`, which has no problems, and spoil one field each,
 * so the result has to name exactly that field.
 */
import { expect, test } from 'vitest'
import { zatcaDeviceFormSchema } from '#contract/zatca-onboarding.ts'
import { type DeviceForm, NEW_DEVICE, prefilled, problemsOf, toRequest } from './device-form.ts'
import { formatZatcaError } from './error-hints.ts'

/**
 * The spaces in `crNumber` are deliberate: they show that grouped digits pass. `commonName` keeps
 * its default from `NEW_DEVICE`.
 */
const FILLED: DeviceForm = {
  ...NEW_DEVICE,
  organizationName: 'مؤسسة الوادي',
  vatNumber: '399999999900003',
  crNumber: ' 1010 101 234',
  branchName: 'الفرع',
  buildingNumber: '2322',
  street: 'التحلية',
  district: 'العليا',
  city: 'الرياض',
  postalCode: '12211',
  location: 'RRRD2929',
}
const faultyFields = (form: DeviceForm) => problemsOf(form).map(({ field }) => field)

test('a form without problems is one that the service takes, with the registration number in one piece', () => {
  expect(faultyFields(FILLED)).toEqual([])
  // `parse` throws on a form that the service's schema refuses, so this ties the form's own rules
  // to that schema.
  expect(zatcaDeviceFormSchema.parse(toRequest(FILLED))).toEqual({ ...FILLED, crNumber: '1010101234' })
})

test('an empty form lists its numbers first, then its texts', () => {
  // `commonName` is missing from the list because a new form already has one.
  expect(faultyFields(NEW_DEVICE)).toEqual([
    ...['vatNumber', 'crNumber', 'buildingNumber', 'postalCode'],
    ...['organizationName', 'branchName', 'location', 'street', 'district', 'city'],
  ])
})

// Spaces are removed from the registration number only, so the space before the VAT number and the
// hyphen in '1010-1234' both count. The second VAT number fails by its last digit, which isn't 3.
test.each([
  ['vatNumber', ' 399999999900003'],
  ['vatNumber', '399999999900004'],
  ['crNumber', '1010-1234'],
  ['buildingNumber', '٢٣٢٢'],
  ['postalCode', '122110'],
  ['commonName', '  '],
])('%s "%s" is a problem', (field, text) => {
  expect(faultyFields({ ...FILLED, [field]: text })).toEqual([field])
})

test("the company's profile fills only what is still empty", () => {
  // `legalName` and `vatNumber` are null so that `name` and `taxId` have to stand in. The typed
  // '20' must survive the profile's number, even though it isn't complete.
  const company = { name: 'Shop', legalName: null, vatNumber: null, taxId: '300000000000003' }
  const typed = { ...NEW_DEVICE, crNumber: '20' }
  expect(prefilled(typed, { ...company, crNumber: '1010101010', postalCode: null })).toEqual({
    ...typed,
    organizationName: 'Shop',
    vatNumber: '300000000000003',
  })
})

// Several texts fit more than one row, so the cases pin the order of the hints: 'Network error:
// timeout' must hit the timeout row before the network one, and 'No certificate for this OTP' the
// OTP row before the certificate one.
test.each([
  ['Network error: no route', 'Network error - unable to connect'],
  ['Network error: timeout', 'Network timeout'],
  ['Compliance checks failed — Request timed out after 30000ms', 'Network timeout'],
  ['HTTP 401', 'Authentication failed'],
  ['No certificate for this OTP', 'رفضت الهيئة رمز OTP'],
  ['Compliance checks failed', 'Compliance check failed'],
])('"%s" gets the first hint that fits, above its own text', (text, hint) => {
  const [first, ...others] = formatZatcaError(text).split('\n')
  expect(first).toContain(hint)
  expect(others).toEqual([`رد الهيئة: ${text}`])
})

// The first contains 'OTP' but is Arabic, so it gets no hint; the second finds none because the
// words are compared with their case.
test.each(['أدخل رمز OTP', 'TIMEOUT'])('"%s" is shown as it is', text => {
  expect(formatZatcaError(text)).toBe(text)
})
