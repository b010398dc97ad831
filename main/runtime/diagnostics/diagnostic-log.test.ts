/*
 * Exercises the log through its public functions: limit and order of the entries, clean-up of
 * texts, request context, the wording of errors, and the text handed to a store. The log is module
 * state shared by these tests, so entries pile up from one to the next, and most checks look at
 * the entry that a call returns.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { diagnosticEntryListSchema } from '#contract/runtime.ts'
import { DatabaseError } from '../database/database-error.ts'
import { type DiagnosticContext, withDiagnosticContext } from './diagnostic-context.ts'
import { configureDiagnosticStore, getDiagnostics, recordDiagnostic } from './diagnostic-log.ts'
import { recordError } from './record-error.ts'
import { recordZatcaTrace } from './record-zatca-trace.ts'

test('the log keeps the newest hundred entries, newest first, and returns a copy', () => {
  // This writes 101 entries, so exactly one has to fall out: entry 0, the oldest.
  for (let n = 0; n <= 100; n++) recordDiagnostic('info', 'test', `entry ${n}`)
  const entries = getDiagnostics()
  expect([entries.length, entries[0]?.message, entries[99]?.message]).toEqual([100, 'entry 100', 'entry 1'])
  // Emptying the returned array must leave the log itself as it was.
  entries.length = 0
  expect(getDiagnostics()).toHaveLength(100)
})

test('scope and texts are normalised, and redacted before they are truncated', () => {
  // The 795 pairs fill 1590 characters, so the address would straddle the limit of 1600. As it is
  // redacted first, the cut leaves ten characters of the marker and nothing of the address.
  const entry = recordDiagnostic('warn', 'a/b c', `${'x '.repeat(795)}ali@shop.example`, {
    stack: 'at ali@shop.example',
  })
  expect(entry.scope).toBe('a_b_c')
  expect(entry.message.slice(1590)).toBe('[REDACTED ')
  expect(entry.stack).toBe('at [REDACTED EMAIL]')
  expect(recordDiagnostic('info', 'x'.repeat(120), '')).toMatchObject({
    scope: 'x'.repeat(96),
    message: 'Unknown error',
  })
  expect(recordDiagnostic('info', '', 'x').scope).toBe('unknown')
  expect(diagnosticEntryListSchema.safeParse(getDiagnostics()).success).toBe(true)
})

test('each request keeps its own context across awaits, and later entries see the actor', async () => {
  // Both requests are in flight together and give way at each setImmediate, so their steps
  // interleave. A context kept in a plain module variable would mix them up.
  const request = async (requestId: string) => {
    const context: DiagnosticContext = {
      requestId,
      operation: 'sales:list',
      actorId: null,
      source: 'desktop',
    }
    return withDiagnosticContext(context, async () => {
      await setImmediate()
      const before = recordDiagnostic('info', 'test', 'before')
      // The context is changed in place. An entry copies its fields when it is recorded, so the
      // earlier one keeps null and the later one has the actor.
      context.actorId = `actor of ${requestId}`
      await setImmediate()
      return [before, recordDiagnostic('info', 'test', 'after')].map(entry => [
        entry.requestId,
        entry.actorId,
      ])
    })
  }
  expect(await Promise.all([request('1'), request('2')])).toEqual([
    [
      ['1', null],
      ['1', 'actor of 1'],
    ],
    [
      ['2', null],
      ['2', 'actor of 2'],
    ],
  ])
  expect(recordDiagnostic('info', 'test', 'outside')).not.toHaveProperty('requestId')
})

const clash = new DatabaseError('P2002', 'UNIQUE constraint failed: User.username')
// A database error shows only its code, even when wrapped, so neither column names nor query
// values get into the log. Another cause adds its code to the message and lends it to the entry. A
// code such as "not-found" is ignored.
test.each([
  ['a database error', clash, 'Database operation failed (P2002)', 'P2002'],
  [
    'a wrapped one',
    new Error('insert … params: Ali', { cause: clash }),
    'Database operation failed (P2002)',
    'P2002',
  ],
  ['a code', Object.assign(new Error('gone'), { code: 'ENOENT' }), 'gone', 'ENOENT'],
  ['no real code', Object.assign(new Error('gone'), { code: 'not-found' }), 'gone', undefined],
  [
    'a cause',
    new Error('fetch failed', { cause: Object.assign(new Error(), { code: 'ECONNRESET' }) }),
    'fetch failed (cause ECONNRESET)',
    'ECONNRESET',
  ],
  ['an empty error', new Error(), 'Unknown error', undefined],
  ['a text', 'broken', 'broken', undefined],
  ['a record', { reason: 'x' }, 'Unknown error', undefined],
])('an error with %s', (_name, error, message, errorCode) => {
  const entry = recordError('test', error)
  expect(entry).toMatchObject({ level: 'error', message, outcome: 'failed' })
  expect(entry.errorCode).toBe(errorCode)
})

test('a detail that JSON cannot hold is dropped, and the entry is kept', () => {
  const texts: string[] = []
  configureDiagnosticStore({ append: (_entry, text) => texts.push(text) }, '1.2.3')
  // JSON.stringify throws on a cycle and on a bigint. The log then writes only the fields that are
  // neither objects nor bigints, so durationMs survives while cyclic and amount are dropped.
  const cyclic: Record<string, unknown> = {}
  cyclic.self = cyclic
  recordDiagnostic('info', 'test', 'odd', { cyclic, amount: 12n, durationMs: 5 })
  const written = JSON.parse(texts[0] ?? '')
  expect(written).toMatchObject({ message: 'odd', durationMs: 5, version: '1.2.3' })
  expect(written).not.toHaveProperty('cyclic')
})

test('a trace names its values', () => {
  // An undefined value is written as null, so its name still appears in the trace.
  const { message } = recordZatcaTrace('ZATCA_SKIP', { saleId: 's1', reason: undefined })
  expect(message).toBe('ZATCA_SKIP saleId=s1 reason=null')
})
