import { expect, test, vi } from 'vitest'
import { createLookUpQueue } from './use-look-ups.ts'

test.each([
  ['does nothing, ahead of the answer', 0, false],
  ['does nothing until the notice can have been read', 500, false],
  ['changes the selected line or opens the payment after that', 1500, true],
])('behind goods that are refused, a key %s', async (_, pressedAfterMs, acts) => {
  vi.useFakeTimers()
  const { addInTurn, onLatest, afterAll } = createLookUpQueue(() => {})
  addInTurn(() => false)
  if (pressedAfterMs > 0) await vi.advanceTimersByTimeAsync(pressedAfterMs)
  const [changeLine, pay] = [vi.fn(), vi.fn()]
  onLatest(changeLine)
  afterAll(pay)
  await vi.runAllTimersAsync()
  for (const action of [changeLine, pay]) expect(action).toHaveBeenCalledTimes(acts ? 1 : 0)
  vi.useRealTimers()
})

test('a payment opens at once when refused goods were entered again, but not for others that came late', async () => {
  const { addInTurn, afterAll } = createLookUpQueue(() => {})
  const idle = () => new Promise(resolve => setTimeout(resolve))
  const pay = vi.fn()
  addInTurn(() => false)
  addInTurn(() => true) // scanned before the first was refused
  await idle()
  afterAll(pay)
  await idle()
  expect(pay).not.toHaveBeenCalled()
  addInTurn(() => true)
  await idle()
  afterAll(pay)
  await idle()
  expect(pay).toHaveBeenCalledOnce()
})

test('of two payments that wait for a scan, the latest opens once it and the scans behind it are answered', async () => {
  const { addInTurn, afterAll } = createLookUpQueue(() => {})
  const events: string[] = []
  const scan = (name: string) => {
    const answer = Promise.withResolvers<boolean>()
    addInTurn(async () => (await answer.promise) && events.push(name) > 0)
    return () => answer.resolve(true)
  }
  const answerMilk = scan('milk')
  afterAll(() => events.push('cash'))
  afterAll(() => events.push('card'))
  const answerTea = scan('tea')
  answerMilk()
  await new Promise(resolve => setTimeout(resolve, 10)) // never comes if they wait for each other
  answerTea()
  await expect.poll(() => events).toEqual(['milk', 'tea', 'card'])
})
