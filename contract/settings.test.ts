/*
 * Checks the settings schemas directly, with no service or storage behind them. Most cases spread
 * one change over a valid base, so a failure points at that change alone. Accepted values are
 * compared after parsing, refused ones by the field that `firstBreach` reports.
 */
import { describe, expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import {
  changeOwnPasswordInputSchema,
  updateBranchProfileInputSchema,
  updateSystemSettingsInputSchema,
  zatcaConfigurationSchema,
} from './settings.ts'

describe('branch profile', () => {
  const branch = { name: 'Olaya', code: 'ry-1' }

  // The no-break space in the first row is whitespace to `trim`. Empty, null and undefined have to
  // stay distinct.
  test.each([
    ['  shop@example.sa\u00a0', 'shop@example.sa'],
    ['', ''],
    [null, null],
    [undefined, undefined],
  ])('takes the e-mail address %j as %j', (email, taken) => {
    const once = updateBranchProfileInputSchema.parse({ ...branch, email })
    expect(once.email).toBe(taken)
    // Parsing its own output must change nothing, so a parsed profile can be sent through the
    // schema again.
    expect(updateBranchProfileInputSchema.parse(once)).toEqual(once)
  })

  // The long address has 250 + 5 = 255 characters, one over the limit. The last row breaks two
  // fields and expects the name, which the schema declares first.
  test.each([
    [{ email: `${'a'.repeat(250)}@b.sa` }, /^email: /],
    [{ email: '   ' }, /^email: /],
    [{ email: 'shop.example.sa' }, /^email: /],
    [{ name: '\u2003' }, /^name: /],
    [{ code: ` ${'c'.repeat(33)} ` }, /^code: /],
    [{ name: '', code: '' }, /^name: /],
  ])('refuses %j', (change, breach) => {
    expect(firstBreach(updateBranchProfileInputSchema, { ...branch, ...change })).toMatch(breach)
  })

  test('counts the length of a code after trimming', () => {
    const code = 'c'.repeat(32)
    expect(updateBranchProfileInputSchema.parse({ ...branch, code: `  ${code}  ` }).code).toBe(code)
  })
})

// Limits are inclusive, text isn't converted to a number, and an optional prefix may be absent but
// not null.
test.each([
  [{ defaultTaxRate: 100 }, true],
  [{ defaultTaxRate: 100.5 }, false],
  [{ defaultTaxRate: '15' }, false],
  [{ expiryWarningDays: 365 }, true],
  [{ expiryWarningDays: 366 }, false],
  [{ expiryWarningDays: 1.5 }, false],
  [{ barcodePrefix: null }, false],
])('system settings with %j', (change, accepted) => {
  const settings = { currencyCode: 'SAR', currencySymbol: 'ر.س', defaultTaxRate: 15 }
  expect(updateSystemSettingsInputSchema.safeParse({ ...settings, ...change }).success).toBe(accepted)
})

// Passwords are never trimmed, so a trailing space counts. The seven-character one also differs
// from its repeat, yet its own rule is reported first.
test.each([
  ['spaces stay ', 'spaces stay ', undefined],
  ['correct horse', 'correct Horse', 'confirmPassword: Passwords do not match.'],
  ['correct horse', 'correct horse ', 'confirmPassword: Passwords do not match.'],
  ['7 chars', 'another one', expect.stringMatching(/^newPassword: /)],
])('new password %j, repeated as %j', (newPassword, confirmPassword, breach) => {
  const input = { currentPassword: 'x', newPassword, confirmPassword }
  expect(firstBreach(changeOwnPasswordInputSchema, input)).toEqual(breach)
})

test('the e-invoicing record leaves a private key behind', () => {
  const record = {
    id: 'default',
    branchId: 'default',
    environment: 'not_configured',
    vatNumber: null,
    crNumber: null,
    buildingNumber: null,
    street: null,
    streetAr: null,
    district: null,
    districtAr: null,
    city: null,
    cityAr: null,
    postalCode: null,
    invoiceTypes: '0100',
    isEnabled: false,
    createdAt: '',
    updatedAt: '',
  }
  const shown = zatcaConfigurationSchema.parse({ ...record, privateKey: 'secret' })
  // The missing country is filled in, and the unknown key is dropped because `z.object` strips
  // keys that it doesn't declare.
  expect(shown).toEqual({ ...record, country: 'SA' })
})
