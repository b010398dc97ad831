/*
 * Pins down which supplier profiles are accepted, which message a refused one gets and in what
 * order the messages come. Most cases start from one complete registered Saudi profile and change
 * a field or two, so a breach can only stem from the change. The last tests cover parsing a
 * profile twice and the independence of empty profiles.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { emptySupplierProfile, supplierProfileSchema } from './suppliers.ts'

/**
 * The defaults come first and the spread leaves country at 'SA', so the Saudi rules apply to this
 * profile and it meets all of them.
 */
const registered = {
  ...emptySupplierProfile(),
  vatStatus: 'registered',
  vatNumber: '310000000000003',
  legalName: 'شركة التوريد',
  city: 'الرياض',
  district: 'العليا',
  street: 'العروبة',
  buildingNumber: '1234',
  postalCode: '12345',
  additionalNumber: '4321',
}

// Only vatStatus is given. The country defaults to 'SA' and the texts to '', so all eight Saudi
// rules fail in a single parse.
test('a registered Saudi supplier without details is told everything that is missing, in order', () => {
  const issues = supplierProfileSchema.safeParse({ vatStatus: 'registered' }).error?.issues
  const missing = 'هذا البيان مطلوب للمورد السعودي المسجل ضريبيًا.'
  // toEqual also compares the order, so moving a check within the schema's superRefine breaks this
  // test.
  expect(issues?.map(issue => [issue.path.join('.'), issue.message])).toEqual([
    ['vatNumber', 'أدخل رقمًا ضريبيًا سعوديًا صحيحًا من 15 رقمًا.'],
    ['legalName', missing],
    ['city', missing],
    ['district', missing],
    ['street', missing],
    ['buildingNumber', 'رقم المبنى أربعة أرقام.'],
    ['postalCode', 'الرمز البريدي خمسة أرقام.'],
    ['additionalNumber', 'الرقم الإضافي أربعة أرقام.'],
  ])
})

// Each row is a change and the breach it must cause; undefined means the profile is still
// accepted. The ' sa ' row shows that the country is normalized before the Saudi rules look at it.
test.each([
  [{}, undefined],
  [{ country: ' sa ', vatNumber: '210000000000003' }, /^vatNumber: أدخل/],
  [{ buildingNumber: '١٢٣٤' }, /^buildingNumber: رقم المبنى أربعة أرقام\.$/],
  [{ postalCode: '1234' }, /^postalCode: الرمز البريدي خمسة أرقام\.$/],
  [{ additionalNumber: '43210' }, /^additionalNumber: الرقم الإضافي أربعة أرقام\.$/],
  [{ country: 'AE', vatNumber: '', city: '' }, undefined],
  [{ vatStatus: 'unregistered', vatNumber: '', city: '' }, undefined],
  [{ country: '' }, /^country: رمز الدولة/],
  [{ country: 'KSA' }, /^country: رمز الدولة/],
  // upper-cased, it becomes the three letters SSA
  [{ country: 'ßa' }, /^country: رمز الدولة/],
  [{ buildingNumber: '1'.repeat(13) }, /^buildingNumber: لا يزيد هذا البيان على 12/],
  [{ dueDays: 1.5 }, /^dueDays: فترة الاستحقاق/],
  [{ dueDays: 3651 }, /^dueDays: فترة الاستحقاق/],
  [{ creditLimit: -1 }, /^creditLimit: حد الائتمان/],
])('a registered Saudi supplier with %j', (change, breach) => {
  // The change is spread last, so it wins over the complete profile.
  const found = firstBreach(supplierProfileSchema, { ...registered, ...change })
  if (breach) expect(found).toMatch(breach)
  else expect(found).toBeUndefined()
})

test('a checked profile comes through a second check unchanged', () => {
  const profile = supplierProfileSchema.parse({ ...registered, country: ' sa ', city: ' الرياض\u2003' })
  expect(profile).toMatchObject({ country: 'SA', city: 'الرياض' })
  // Stored profiles go through the same schema again when read, so a second parse must not alter
  // them.
  expect(supplierProfileSchema.parse(profile)).toEqual(profile)
})

test('each form starts with an empty profile of its own', () => {
  // toBe compares identity: a shared object would let one form's edits show up in another.
  expect(emptySupplierProfile()).toMatchObject({ country: 'SA', dueDays: 0, creditLimit: null, notes: '' })
  expect(emptySupplierProfile()).not.toBe(emptySupplierProfile())
})
