/*
 * Checks that known failures get a plain meaning plus their original text, and that unknown ones
 * pass through unchanged.
 */
import { expect, test } from 'vitest'
import { syncReason } from './sync-reasons.ts'

// DELIVERY_TENANT_MISMATCH also fits the general DELIVERY_ pattern, so its row guards the order of
// the list.
test.each([
  ['REGISTERED_DEVICE_REQUIRED', /^This device is not registered/],
  ['DELIVERY_HTTP_503', /^The server gives no proper answer/],
  ['SYNC_NETWORK: connect ECONNREFUSED 10.0.0.9:443', /^The server cannot be reached/],
  ['Request timeout after 10000 ms', /^The server cannot be reached/],
  ['DELIVERY_TENANT_MISMATCH', /^The order came with data/],
])('%s is explained, and still named', (failure, meaning) => {
  const { en, ar } = syncReason(failure)
  expect(en).toMatch(meaning)
  expect(en).toContain(failure)
  expect(ar).not.toBe(en)
})

test("a server's own words stay as they are", () =>
  expect(syncReason('unknown product').ar).toBe('unknown product'))
