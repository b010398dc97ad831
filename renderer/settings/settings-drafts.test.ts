/*
 * Checks how stored settings become text drafts, how drafts become requests, and how a page opened
 * earlier takes in what has been saved since. One case sends its requests to a test shop, so that
 * what is read back has passed through the service; the others work on a fixed summary.
 */
import { expect, test } from 'vitest'
import type { SettingsSummary } from '#contract/settings.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { settingsUpdateOf } from '#renderer/documents/settings-draft.ts'
import {
  asStored,
  barcodeUpdateOf,
  branchUpdateOf,
  formsOver,
  NO_PASSWORDS,
  regionalUpdateOf,
  type SettingsDrafts,
  storedDrafts,
} from './settings-drafts.ts'

/**
 * Has nulls beside texts and a rate with a fraction, so the round trip covers '' turning back into
 * null and '15.5' into 15.5.
 */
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
/**
 * The second argument is undefined, as for a user who may not read the printing configuration.
 */
const { branch, system } = storedDrafts(STORED, undefined)

test('untouched drafts save what is stored', () => {
  // The summary has this flag but the draft and the update don't, so it is taken out before
  // comparing.
  const { configured: _, ...stored } = STORED.branch
  expect(branchUpdateOf(branch)).toEqual(stored)
  const {
    defaultTaxRateBps: _bps,
    barcodePrefix,
    barcodeScanMode,
    expiryWarningDays,
    ...money
  } = STORED.system
  // An exact comparison: a barcode field that slipped into the regional update would fail here,
  // and the days would fail in the barcode update below.
  expect(regionalUpdateOf(system)).toEqual({ ...money, expiryWarningDays })
  expect(barcodeUpdateOf(system)).toEqual({ ...money, barcodePrefix, barcodeScanMode })
})

test('a page that was opened earlier saves its own changes over what is stored by now', () => {
  const opened = storedDrafts(STORED, undefined)
  const entries = {
    ...opened,
    documents: { ...opened.documents, phone: '011' },
    system: { ...opened.system, barcodePrefix: '22' },
    passwords: NO_PASSWORDS,
  }
  // Meanwhile the rate has gone from 15.5 to 5, and the next line adds a VAT number. This page has
  // touched neither, so both must come through.
  const now = storedDrafts({ ...STORED, system: { ...STORED.system, defaultTaxRate: 5 } }, undefined)
  const stored = { ...now, documents: { ...now.documents, vatNumber: '310122393500003' } }
  const forms = formsOver({ opened, drafts: entries }, [], stored)
  expect(forms.drafts.documents).toMatchObject({ phone: '011', vatNumber: '310122393500003' })
  expect(barcodeUpdateOf(forms.drafts.system)).toMatchObject({ barcodePrefix: '22', defaultTaxRate: 5 })

  // once saved, they are no changes any more
  const after = { ...stored, documents: forms.drafts.documents, system: forms.drafts.system }
  // Changes the phone that this page has just saved, from '011' to '012'.
  const later = { ...after, documents: { ...after.documents, phone: '012' } }
  // The inner call makes the saved state the new starting point. The outer call then finds no
  // difference from it and takes '012'; had '011' still counted as a change, it would have won.
  expect(formsOver(formsOver(forms, [], after), [], later).drafts).toEqual({
    ...later,
    passwords: NO_PASSWORDS,
  })
})

test('a number that is being typed stays as it is while another section is saved', () => {
  const opened = storedDrafts(STORED, undefined)
  // '7.' passes as a number, so rewriting it as '7' here would take the point away while the user
  // is typing.
  const drafts = { ...opened, system: { ...opened.system, defaultTaxRate: '7.' }, passwords: NO_PASSWORDS }
  expect(formsOver({ opened, drafts }, [], opened).drafts.system.defaultTaxRate).toBe('7.')
})

test('what was saved is no change any more, however it was typed', async () => {
  const { request } = await openTestShop()
  const read = async () => storedDrafts(await request('settings:get'), await request('printing:get-config'))
  const save = async ({ branch, system, documents }: Omit<SettingsDrafts, 'passwords'>) => {
    await request('settings:update-branch', branchUpdateOf(branch))
    // The barcode update carries the tax rate too, so this request covers the rate typed below.
    await request('settings:update-system', barcodeUpdateOf(system))
    await request('printing:update-settings', settingsUpdateOf(documents))
  }
  const typed = (drafts: Awaited<ReturnType<typeof read>>, code: string, rate: string, copies: string) => ({
    ...drafts,
    branch: { ...drafts.branch, code },
    system: { ...drafts.system, defaultTaxRate: rate },
    documents: { ...drafts.documents, copies },
  })
  const opened = await read()
  // Turns 'ruh-1' into 'RUH-1', '5.00' into '5' and '02' into '2', so the drafts can equal what is
  // read back after the save.
  const drafts = asStored({ ...typed(opened, 'ruh-1', '5.00', '02'), passwords: NO_PASSWORDS })
  const sent = formsOver({ opened, drafts }, [], opened)
  await save(sent.drafts)
  const page = formsOver(sent, [], await read())

  await save(typed(opened, 'RUH-2', '15', '3')) // by somebody else
  const now = await read()
  expect(formsOver(page, [], now).drafts).toEqual({ ...now, passwords: NO_PASSWORDS })
})

// Number alone would read '1e1' as 10; the pattern for plain decimals turns it down. Spaces around
// a number are trimmed, and an empty text is 0.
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

// 'abc' gives NaN, which falls back to 0. The rest is rounded first and then kept between 0 and
// 365, so '2.5' becomes 3.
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
