/*
 * Drives the look-ups of a form with promises that the tests settle by hand, so answers can come
 * in another order than the entries, or not at all. `openForm` stands in for the form: an added
 * product leaves its id in `events`, and a recorded purchase leaves 'recorded'. One list for both
 * shows that nothing is recorded before the goods are in. Time is faked, because notices count as
 * seen only after a while.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createLineLookUps } from './line-look-ups.ts'
import type { BoughtProduct } from './purchase-draft.ts'
import { TEA } from './test-draft.ts'

// The age of a notice is measured with `performance.now`, so the fake clock decides whether it was
// seen.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const MILK = { ...TEA, id: 'milk' }

function openForm() {
  const lookUps = createLineLookUps()
  const events: string[] = []
  return {
    lookUps,
    events,
    /** Returns what answers it. */
    enter(text: string, showInSearch?: () => boolean) {
      // The promise goes to the look-up, while `resolve` and `reject` go to the test.
      const { promise, ...answer } = Promise.withResolvers<BoughtProduct[]>()
      lookUps.enter({ text, asked: promise, add: ({ id }) => events.push(id), showInSearch })
      return answer
    },
    complete: () => lookUps.recordAfterAll(() => events.push('recorded')),
    missed: () => lookUps.store.getState().missed.map(({ text }) => text),
    // Also lets pending promises go on, so it's needed after an answer even with 0 ms.
    pass: (ms = 0) => vi.advanceTimersByTimeAsync(ms),
  }
}

// The search for milk begins after completing, and still holds the recording back for 5 seconds.
// `isWaiting` is cleared before the purchase is recorded, so a second callback finds nothing to
// do.
test('a purchase that is completed twice is recorded once, with all that was entered by then', async () => {
  const { events, enter, complete, pass } = openForm()
  const carton = enter('628100')
  complete()
  complete()
  const search = enter('milk')
  carton.resolve([TEA])
  await pass(5000)
  expect(events).toEqual(['tea'])
  search.resolve([MILK])
  await pass()
  expect(events).toEqual(['tea', 'milk', 'recorded'])
})

test.each<
  [string, BoughtProduct[] | Error, inSearch: boolean, seenMs: number | undefined, isRecorded: boolean]
>([
  ['an unknown code, while completing waits', [], false, undefined, false],
  ['no answer, while completing waits', new Error('Failed to fetch'), false, undefined, false],
  ['several matches, while completing waits', [TEA, MILK], false, undefined, false],
  ['an unknown code that nobody can have seen yet', [], false, 500, false],
  ['an unknown code that was seen', [], false, 1500, true],
  ['a search without a match that was seen', [], true, 1500, true],
  ['matches that wait for a choice', [TEA, MILK], true, 60_000, false],
])('%s', async (_, outcome, inSearch, seenMs, isRecorded) => {
  const { events, enter, complete, missed, pass } = openForm()
  const { resolve, reject } = enter('chai', () => inSearch)
  // Pressed before the answer, so the notice can't have been seen by then. With a number,
  // completing comes that long after the answer.
  if (seenMs === undefined) complete()
  if (outcome instanceof Error) reject(outcome)
  else resolve(outcome)
  await pass(seenMs)
  if (seenMs !== undefined) complete()
  await pass()
  expect(events).toEqual(isRecorded ? ['recorded'] : [])
  if (isRecorded) return
  // Matches in the search field end up here too: completing moves them above the lines with a new
  // time, so the 60 seconds before don't count.
  expect(missed()).toEqual(['chai'])
  await pass(1500) // the user has read it, and completes the purchase without
  complete()
  await pass()
  expect(events).toEqual(['recorded'])
})

test('an answer that comes during a scan waits until no more keys come that may be one', async () => {
  const { lookUps, events, enter, pass } = openForm()
  const [first, second] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  lookUps.waitForKeys(first.promise)
  enter('628100').resolve([TEA])
  await pass(100)
  first.resolve()
  // This comes before the look-up can go on from the first keys. It then finds other keys than it
  // waited for, and waits again.
  lookUps.waitForKeys(second.promise)
  await pass(100)
  expect(events).toEqual([])
  second.resolve()
  await pass()
  expect(events).toEqual(['tea'])
})

test('an answer waits for all digits of a quantity that is typed before it', async () => {
  const { lookUps, events, enter, pass } = openForm()
  enter('628100').resolve([TEA])
  // The digits come at 0 and 300 ms, and each holds answers back for 500 ms. So nothing is added
  // at 600 ms, and tea is there by 900 ms.
  for (const _digit of '12') {
    lookUps.waitForKeys(Promise.resolve(), () => true)
    await pass(300)
  }
  expect(events).toEqual([])
  await pass(300)
  expect(events).toEqual(['tea'])
})

test('of two equal cartons, the second settles only a notice that was there when it was scanned', async () => {
  const { events, enter, missed, pass } = openForm()
  const first = enter('628100')
  await pass(100)
  const second = enter('628100')
  first.reject(new Error('Failed to fetch'))
  await pass(100)
  second.resolve([TEA])
  await pass(100)
  // The second carton was scanned at 100 ms and the first one's notice didn't appear before that,
  // so it stays. The third scan is later than the notice and settles it.
  expect([events, missed()]).toEqual([['tea'], ['628100']])
  enter('628100').resolve([TEA])
  await pass()
  expect([events, missed()]).toEqual([['tea', 'tea'], []])
})

test('a purchase waits for its papers, and is not recorded without one that cannot be read', async () => {
  const { lookUps, events, complete, pass } = openForm()
  const paper = Promise.withResolvers<void>()
  lookUps.waitFor(paper.promise)
  complete()
  // A failed paper ends the waiting, so this completion is dropped; the next one records without
  // it.
  paper.reject(new Error('The drive is gone'))
  await pass()
  expect(events).toEqual([])
  lookUps.waitFor(Promise.resolve())
  complete()
  await pass()
  expect(events).toEqual(['recorded'])
})

test('a form that is closed while completing waits is not recorded', async () => {
  const { lookUps, events, enter, complete, pass } = openForm()
  const carton = enter('628100')
  complete()
  // Only the recording is given up: the answer still adds its product to the draft.
  lookUps.stopWaiting()
  carton.resolve([TEA])
  await pass()
  expect(events).toEqual(['tea'])
})
