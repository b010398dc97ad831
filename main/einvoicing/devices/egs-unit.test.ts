/*
 * Checks how a stored device's unit is put together from its configuration row and the company
 * profile, and which value wins when several are present. Each case writes its rows to a fresh
 * test database and reads them back through `loadConfig`, so the rules for the legacy row are
 * covered too.
 */
import { expect, test } from 'vitest'
import { companyProfiles } from '#main/documents/tables.ts'
import { insertRow } from '#main/runtime/index.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { zatcaConfigurations } from '../tables.ts'
import { loadConfig } from './configuration.ts'
import { getEgsUnit } from './egs-unit.ts'

const vatNumber = '310122393500003'
/**
 * The last part contains a second '3-' on purpose: only the leading one may be cut off, which
 * leaves 'a3-b'.
 */
const device = { commonName: 'Till', egsSerialNumber: '1-KOLVENPOS|2-1.0|3-a3-b' }

function unitWith(fields: Partial<typeof zatcaConfigurations.$inferInsert>, company?: string) {
  const db = openTestDatabase()
  // The case's fields override these, so passing the id 'default' turns the row into the legacy
  // one.
  const config = {
    id: 'default-sandbox',
    environment: 'sandbox',
    vatNumber,
    invoiceTypes: '',
    isEnabled: true,
  }
  db.transaction(tx => {
    insertRow(tx, zatcaConfigurations, { ...config, ...fields })
    if (company) insertRow(tx, companyProfiles, { id: 'default', name: 'My Store', legalName: company })
  })
  return getEgsUnit(db, device, loadConfig(db, 'sandbox'))
}

// For the organization name, the configuration's own comes first, then the company's, then 'Org-'
// with the `crNumber`, then the fixed default.
test.each([
  [
    {},
    undefined,
    { uuid: 'a3-b', organizationName: 'Company LTD', location: 'RRRD2929', invoiceType: '1100' },
  ],
  [{ crNumber: '10', street: ' Olaya ' }, undefined, { organizationName: 'Org-10', location: 'Olaya' }],
  [{ crNumber: '10', city: 'Jeddah' }, ' Rose ', { organizationName: 'Rose', branchName: 'Jeddah' }],
  [
    { organizationName: 'Palm', buildingNumber: '2322', street: 'Olaya', invoiceTypes: '0100' },
    'Rose',
    { organizationName: 'Palm', location: '2322 Olaya', invoiceType: '0100', branchIndustry: 'Retail' },
  ],
  [{ id: 'default', environment: 'not_configured' }, undefined, { vatNumber }],
])('the unit of a stored device with %j and the company %s', (fields, company, unit) =>
  expect(unitWith(fields, company)).toMatchObject(unit),
)

// The first number has 15 digits but ends in 4. In the second case the number is valid, but
// `loadConfig` drops the row, and the missing configuration gives the same error.
test.each([
  ['a wrong one', { vatNumber: '310122393500004' }],
  ['the legacy row of another environment', { id: 'default', environment: 'production' }],
])('a device has no unit when its only VAT number is %s', (_fault, fields) =>
  expect(() => unitWith(fields)).toThrow('VAT number غير صحيح'),
)
