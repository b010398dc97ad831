/*
 * Covers both ends of the journal: what scrubbing removes before a row is written, and how rows
 * are read back when their action or detail has an unusual form.
 */
import { expect, test } from 'vitest'
import { insertRow } from '#main/runtime/index.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { zatcaAuditLogs } from '../tables.ts'
import { readJournal } from './journal.ts'
import { scrub } from './scrub.ts'

/**
 * Wraps a value in that many lists: `nested(2, 1)` is `[[1]]`.
 */
const nested = (depth: number, value: unknown): unknown => (depth === 0 ? value : [nested(depth - 1, value)])

// In the depth row the outer list adds one level. The 1 in `nested(5, 1)` thus lies at depth 6 and
// stays, while in `nested(6, 1)` it lies at 7 and is cut.
test.each([
  [
    'secrets, by their whole name in any case',
    { Secret: 's', inner: [{ TOKEN: null, otp: 1, privateKey: {} }], tokenSha256: 'a', otpMasked: '•1' },
    {
      Secret: '[hidden]',
      inner: [{ TOKEN: '[hidden]', otp: '[hidden]', privateKey: '[hidden]' }],
      tokenSha256: 'a',
      otpMasked: '•1',
    },
  ],
  ['long texts', ['a'.repeat(600), 'b'.repeat(601)], ['a'.repeat(600), `${'b'.repeat(600)}…`]],
  ['long lists', Array(80).fill(true), Array(50).fill(true)],
  ['what lies too deep', [nested(5, 1), nested(6, 1)], [nested(5, 1), nested(6, '[…]')]],
])('the journal leaves out %s', (_, value, kept) => expect(scrub(value)).toEqual(kept))

test('the journal is read newest first, 1000 rows at most, whatever form they have', () => {
  const db = openTestDatabase()
  const row = { entity: 'ZatcaOnboarding', entityId: '-', action: 'onboarding.unlink.ok', detail: '' }
  db.transaction(tx => {
    // With the next two rows the journal has 1002 entries, so the two oldest fall out. The 'Other'
    // row takes an id but is filtered out.
    for (let count = 0; count < 1000; count++) insertRow(tx, zatcaAuditLogs, row)
    insertRow(tx, zatcaAuditLogs, { ...row, action: 'onboarding.device.create.refused', detail: '{"a":1}' })
    insertRow(tx, zatcaAuditLogs, { ...row, entityId: 'd1', action: 'imported.fail', detail: 'no JSON' })
    insertRow(tx, zatcaAuditLogs, { ...row, entity: 'Other' })
  })
  const entries = readJournal(db)
  expect(entries).toHaveLength(1000)
  expect(entries.slice(0, 3).map(({ at: _, ...entry }) => entry)).toEqual([
    { id: 1002, deviceId: 'd1', step: 'imported.fail', outcome: 'ok', detail: { raw: 'no JSON' } },
    { id: 1001, deviceId: null, step: 'device.create', outcome: 'refused', detail: { a: 1 } },
    { id: 1000, deviceId: null, step: 'unlink', outcome: 'ok', detail: {} },
  ])
})
