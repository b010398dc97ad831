/*
 * Checks which state wins when several apply.
 */
import { expect, test } from 'vitest'
import { syncState } from './sync-state.ts'

// The counts overlap on purpose: disabled beats 2 failed events, and 3 failed beat 12 pending.
test.each([
  [undefined, '…'],
  [{ enabled: false, failed: 2, pending: 12 }, 'Disabled (no backend or device registration)'],
  [{ enabled: true, failed: 3, pending: 12 }, 'Failed: 3'],
  [{ enabled: true, failed: 0, pending: 12 }, 'Pending: 12'],
  [{ enabled: true, failed: 0, pending: 0 }, 'Synced ✓'],
])('%j reads "%s"', (status, text) => expect(syncState(status).en).toBe(text))
