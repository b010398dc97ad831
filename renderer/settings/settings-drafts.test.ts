import { expect, test } from 'vitest'
import type { SettingsSummary } from '#contract/settings.ts'
import { barcodeUpdateOf, branchUpdateOf, regionalUpdateOf, storedDrafts } from './settings-drafts.ts'

const STORED: SettingsSummary = {
  branch: {
    name: 'Olaya',
    code: 'RY-1',
    address: null,
    phone: '+966 11 000 0000',
    email: null,
    configured: true,
    templateLayout: 'retail',
    returnPolicy: null,
    serviceChargePolicy: 'after_tax',
  },
  system: {
    currencyCode: 'SAR',
    currencySymbol: 'ر.س',
    defaultTaxRate: 15.5,
    defaultTaxRateBps: 1550,
    barcodePrefix: '21',
    barcodeScanMode: 'serial',
    expiryWarningDays: 45,
  },
  invoice: { salePrefix: 'INV', saleNextNumber: 12, purchasePrefix: 'PUR', purchaseNextNumber: 3 },
}
const { branch, system } = storedDrafts(STORED, undefined)

test('untouched drafts save what is stored', () => {
  const { configured: _, ...stored } = STORED.branch
  expect(branchUpdateOf(branch)).toEqual(stored)
  const {
    defaultTaxRateBps: _bps,
    barcodePrefix,
    barcodeScanMode,
    expiryWarningDays,
    ...money
  } = STORED.system
  expect(regionalUpdateOf(system)).toEqual({ ...money, expiryWarningDays })
  expect(barcodeUpdateOf(system)).toEqual({ ...money, barcodePrefix, barcodeScanMode })
})

test.each([
  ['', 0],
  [' 5 ', 5],
  ['15.5', 15.5],
  ['15,5', Number.NaN],
  ['١٥', Number.NaN],
  ['1e1', Number.NaN],
  ['15%', Number.NaN],
])('the tax rate %j is %d, also when the barcode settings are saved', (defaultTaxRate, rate) => {
  const typed = { ...system, defaultTaxRate }
  expect(regionalUpdateOf(typed).defaultTaxRate).toBe(rate)
  expect(barcodeUpdateOf(typed).defaultTaxRate).toBe(rate)
})

test.each([
  ['', 0],
  ['abc', 0],
  ['-5', 0],
  ['2.4', 2],
  ['2.5', 3],
  ['400', 365],
])('%j days of warning are %d', (expiryWarningDays, days) => {
  expect(regionalUpdateOf({ ...system, expiryWarningDays }).expiryWarningDays).toBe(days)
})
