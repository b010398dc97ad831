/*
 * Exercises the queue in which look-ups are answered in turn while line keys (onLatest) and
 * payments (afterAll) wait for them. A look-up that yields false stands for refused goods, after
 * which both are held back for a while. Fake timers set the time since the refusal, except in the
 * last test, which uses real ones.
 */
import { expect, test, vi } from 'vitest'
import { createLookUpQueue } from './use-look-ups.ts'

test.each([
  ['leaves the line before alone, ahead of the answer', 0, false],
  ['leaves it alone until the notice can have been read', 500, false],
  ['changes the selected line after that', 1500, true],
])('behind goods that are refused, a key %s', async (_, pressedAfterMs, acts) => {
  vi.useFakeTimers()
  const { addInTurn, onLatest } = createLookUpQueue(() => {})
  addInTurn(() => false)
  // At 0 the clock isn't touched at all, so the key is pressed before the refusal has been
  // processed.
  if (pressedAfterMs > 0) await vi.advanceTimersByTimeAsync(pressedAfterMs)
  const changeLine = vi.fn()
  onLatest(changeLine)
  await vi.runAllTimersAsync()
  expect(changeLine).toHaveBeenCalledTimes(acts ? 1 : 0)
  vi.useRealTimers()
})

test('a payment that is pressed again and again opens without refused goods only once that can have been read', async () => {
  vi.useFakeTimers()
  const { addInTurn, afterAll } = createLookUpQueue(() => {})
  const pay = vi.fn()
  addInTurn(() => false)
  afterAll(pay)
  // The presses come 400, 800 and 1200 ms after the refusal, and only the third opens the payment.
  // Pressing again doesn't restart the wait.
  for (const openings of [0, 0, 1]) {
    await vi.advanceTimersByTimeAsync(400)
    afterAll(pay)
    await vi.advanceTimersByTimeAsync(0)
    expect(pay).toHaveBeenCalledTimes(openings)
  }
  addInTurn(() => false)
  afterAll(pay)
  await vi.advanceTimersByTimeAsync(400)
  // Accepted goods lift the new refusal after only 400 ms, so the count rises from 1 to 2 without
  // the full wait.
  addInTurn(() => true) // entered again
  afterAll(pay)
  await vi.advanceTimersByTimeAsync(0)
  expect(pay).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

// The second look-up succeeds, but that doesn't make up for the first one's refusal, which is
// still too recent at 400 ms.
test('refused goods stop a payment at once, also for a second press while others are still looked up', async () => {
  vi.useFakeTimers()
  const { addInTurn, afterAll } = createLookUpQueue(() => {})
  const pay = vi.fn()
  const slow = Promise.withResolvers<boolean>()
  addInTurn(() => false)
  addInTurn(() => slow.promise)
  afterAll(pay)
  await vi.advanceTimersByTimeAsync(400)
  afterAll(pay)
  slow.resolve(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(pay).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('of two payments that wait for a scan, the latest opens once it and the scans behind it are answered', async () => {
  const { addInTurn, afterAll } = createLookUpQueue(() => {})
  const events: string[] = []
  const scan = (name: string) => {
    const answer = Promise.withResolvers<boolean>()
    // push returns the new length, so the look-up counts as accepted and leaves its name in the
    // order of answers.
    addInTurn(async () => (await answer.promise) && events.push(name) > 0)
    return () => answer.resolve(true)
  }
  const answerMilk = scan('milk')
  afterAll(() => events.push('cash'))
  afterAll(() => events.push('card'))
  // Tea is scanned after both payments were pressed, yet card still waits for it. Cash never
  // opens, because card took its place.
  const answerTea = scan('tea')
  answerMilk()
  await new Promise(resolve => setTimeout(resolve, 10)) // never comes if they wait for each other
  answerTea()
  await expect.poll(() => events).toEqual(['milk', 'tea', 'card'])
})
