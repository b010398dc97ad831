/*
 * Tests that a keyed request is carried out once and that its repeats get the kept answer, using a
 * test database and an operation that only counts its runs. The counter is the evidence: a repeat
 * that still yields 1 was answered from the table, while 2 means that the operation ran again.
 * Around this stand the cases where a key is reused for something else, a first run is refused, no
 * answer is kept, or the key has grown old.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { takeProgrammingErrors } from '#main/testing/programming-errors.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { BackgroundJobs } from '../time/background-jobs.ts'
import { AnsweredRequests, keepAnswer } from './answered-requests.ts'

/** A till whose only operation counts. */
function openTill() {
  const db = openTestDatabase()
  const answered = new AnsweredRequests(db)
  const press = { key: randomUUID(), userId: 'noor', channel: 'cash:transact', payload: { amount: 10 } }
  let count = 0
  const carryOut = () => db.transaction(tx => keepAnswer(tx, { count: ++count }))
  return { answered, press, send: (change = {}) => answered.answer({ ...press, ...change }, carryOut) }
}

// An undefined outcome falls back to the parameter's default, so the first case expects the kept {
// count: 1 }.
test.each([
  ['the same request is answered again', {}, undefined],
  ['another content is refused as recorded', { payload: { amount: 11 } }, failureMessages.recordedOtherwise],
  ['another user learns nothing of it', { userId: 'sami' }, failureMessages.recordedByAnother],
  ['nor does another operation', { channel: 'cash:open' }, failureMessages.recordedByAnother],
  ['a key of another form is refused', { key: 'x' }, failureMessages.requestKeyInvalid],
  ['a new key is carried out', { key: randomUUID() }, { count: 2 }],
])('%s', async (_, change, outcome = { count: 1 }) => {
  const { send } = openTill()
  expect(await send()).toEqual({ count: 1 })
  const again = await send(change).catch(({ label, isRecorded }) => ({ label, isRecorded }))
  // The key's form is checked before anything is looked up, so that refusal says nothing about
  // recording; the refusals from `keptBy` set isRecorded to true.
  const isRecorded = outcome === failureMessages.requestKeyInvalid ? undefined : true
  expect(again).toEqual('en' in outcome ? { label: outcome, isRecorded } : outcome)
  expect(await send()).toEqual({ count: 1 })
})

test('a repeat waits for the first, which may yet be refused', async () => {
  const { answered, press, send } = openTill()
  const slow = Promise.withResolvers<void>()
  const first = answered.answer(press, () => slow.promise)
  // Both repeats wait for the same promise. Once it is rejected, one finds no row and runs, and
  // its own promise is in the map before the other looks again; so the other waits once more and
  // then reads the kept row.
  const repeats = [send(), send()]
  slow.reject(new Error('The drawer is closed'))
  await expect(first).rejects.toThrow('The drawer is closed')
  expect(await Promise.all(repeats)).toEqual([{ count: 1 }, { count: 1 }])
  expect(await send({ key: randomUUID() })).toEqual({ count: 2 })
})

test('a refused press has recorded nothing', async () => {
  const { answered, press } = openTill()
  const refuse = () => {
    throw refusal(failureMessages.amountTooLarge)
  }
  // `refuse` throws synchronously, but `answer` calls it inside an async function, so the throw
  // becomes a rejection and reaches the catch that sets isRecorded to false.
  await expect(answered.answer(press, refuse)).rejects.toMatchObject({ isRecorded: false })
})

test('an operation that keeps no answer is a programming error, though its change stands', async () => {
  const { answered, press } = openTill()
  expect(await answered.answer(press, () => 'done')).toBe('done')
  expect(takeProgrammingErrors()).toMatchObject([{ message: 'cash:transact has not kept its answer' }])
})

test('keys are forgotten after two weeks', async () => {
  using clock = testClock()
  const { answered, send } = openTill()
  const jobs = new BackgroundJobs()
  answered.forgetOld(jobs)
  await send()
  await clock.advance(13.9 * 86_400_000)
  // This repeat writes no row, so it doesn't extend the 14 days. Another 0.2 days make 14.1, which
  // puts the row 2.4 hours past the limit, long enough for the hourly job to delete it.
  expect(await send()).toEqual({ count: 1 })
  await clock.advance(0.2 * 86_400_000)
  expect(await send()).toEqual({ count: 2 })
  await jobs.stop()
})
