/*
 * Checks when an asset can be sent, how its funding affects the VAT in the request, and which
 * purchase days lie before the books.
 */
import { expect, test, vi } from 'vitest'
import { assetRequest, BLANK_ASSET, isAssetComplete, isOwnedBefore } from './asset-request.ts'

/**
 * Complete as it stands, with the blank form's terms for the rest, so a refusal below comes from
 * the fields a case changes.
 */
const VAN = { ...BLANK_ASSET, name: 'Van', cost: '90000' }

// A VAT of -1 stops a cash purchase but not an opening asset, whose VAT becomes 0 before the range
// is checked.
test.each([
  [{}, true],
  [{ name: ' ' }, false],
  [{ cost: '0' }, false],
  [{ cost: '-5' }, false],
  [{ usefulLifeMonths: '600' }, true],
  [{ usefulLifeMonths: '601' }, false],
  [{ usefulLifeMonths: '1.5' }, false],
  [{ usefulLifeMonths: '' }, false],
  [{ salvage: '' }, true],
  [{ salvage: '-1' }, false],
  [{ vat: '-1' }, false],
  [{ vat: '-1', fundedFrom: 'opening' }, true],
] as const)('an asset with %j can be sent: %s', (typed, isSendable) =>
  expect(isAssetComplete({ ...VAN, ...typed })).toBe(isSendable),
)

test('the VAT typed before an asset was called an opening one is not sent', () => {
  const typed = { ...VAN, vat: '13500' }
  expect(assetRequest(typed, 'today')).toMatchObject({ vat: 13_500, cost: 90_000, usefulLifeMonths: 60 })
  expect(assetRequest({ ...typed, fundedFrom: 'opening' }, 'today')).toMatchObject({ vat: 0 })
})

test.each([
  ['2027-04-09', true],
  ['2027-04-10', false],
  ['0202-04-09', false],
  ['', false],
])('what was bought on "%s" is older than the books of 10 April: %s', (day, isOlder) => {
  // 21:30 UTC on 9 April is already 00:30 on 10 April in Riyadh, so the zone is fixed; elsewhere
  // the books could begin a day earlier.
  vi.stubEnv('TZ', 'Asia/Riyadh')
  expect(isOwnedBefore(day, '2027-04-09T21:30:00.000Z')).toBe(isOlder)
  vi.unstubAllEnvs()
})
