/*
 * Checks the summary and its text together: a row gives the two statuses, and the expected string
 * shows the connection, the pending count and the failed count at once. `undefined` stands for a
 * service that hasn't answered. A second test covers whether the indicator is shown at all.
 */
import { expect, test } from 'vitest'
import type { OnlineOrdersStatus } from '#contract/online.ts'
import type { CloudSyncStatus } from '#contract/remote.ts'
import { syncStateText, syncSummary } from './sync-summary.ts'

/**
 * `at` and `later` are ten seconds apart in the same ISO format, so comparing them as text gives
 * their order in time, which the summary relies on.
 */
const at = '2026-03-07T12:00:00.000Z'
const later = '2026-03-07T12:00:10.000Z'
/**
 * Makes `count` entries with different order ids; for the totals only the length of the list
 * matters.
 */
const failures = (count: number) =>
  Array.from({ length: count }, (_, n) => ({ orderId: `order-${n}`, error: 'refused' }))

// For 50 failed pushes and 21 listed failures, at most 20 entries are taken as pushes, so 21 - 20
// = 1 order is added: 50 + 1 = 51. With 2 pushes, 3 entries and 1 central failure the total is 2 +
// 1 + 1 = 4.
test.each<[string, OnlineOrdersStatus | undefined, CloudSyncStatus | undefined, string]>([
  ['nothing has answered', undefined, undefined, 'Offline · 0'],
  [
    'the service is connected',
    { active: true, protocol: 'durable-v2', connection: 'connected', pendingPushes: 2 },
    undefined,
    'Online · 2',
  ],
  ['a poll went well', { active: true, lastPullAt: at }, undefined, 'Online · 0'],
  [
    'the last poll failed',
    { active: true, lastPullAt: at, lastError: 'timeout', lastErrorAt: later },
    undefined,
    'Offline · 0',
  ],
  [
    'polling works again after a failure',
    { active: true, lastPullAt: later, lastError: 'timeout', lastErrorAt: at },
    undefined,
    'Online · 0',
  ],
  [
    'only the cloud is on',
    { active: false, pendingPushes: 1 },
    { enabled: true, lastSyncedAt: at, pending: 2 },
    'Online · 3',
  ],
  [
    'no central server is set up',
    { active: true, lastPullAt: at, pendingPushes: 1 },
    { enabled: false, pending: 2_000_000, failed: 3 },
    'Online · 1',
  ],
  ['the cloud never synced', undefined, { enabled: true, failed: 1 }, 'Offline · 0 · ⚠ 1'],
  // a failed push appears in both `failed` and `failures`
  ['two pushes failed', { failed: 2, failures: failures(2) }, undefined, 'Offline · 0 · ⚠ 2'],
  [
    'one more order needs review',
    { failed: 2, failures: failures(3) },
    { enabled: true, failed: 1 },
    'Offline · 0 · ⚠ 4',
  ],
  ['the list holds 20 of 50 pushes', { failed: 50, failures: failures(21) }, undefined, 'Offline · 0 · ⚠ 51'],
])('when %s', (_case, orders, cloud, text) =>
  expect(syncStateText(syncSummary(orders, cloud), 'ltr')).toBe(text),
)

test('the indicator shows when online orders or central sync is on', () => {
  // The three cases are no status at all, orders alone and central sync alone.
  const shown = [syncSummary(), syncSummary({ active: true }), syncSummary({}, { enabled: true })]
  expect(shown.map(summary => summary.shown)).toEqual([false, true, true])
})
