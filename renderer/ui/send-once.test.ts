/*
 * Checks that a payment whose answer was lost is recorded once, whether it is sent again unchanged
 * or changed. A fake ledger plays the service: it keeps amounts by key and can lose a request or
 * an answer. Each test plans losses, sends through `sendOnce` and compares its result with the
 * ledger. Unanswered matters live in module state, so they are forgotten after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { forgetUnanswered, sendOnce, unansweredAbout, unansweredEntries } from './send-once.ts'

const ABOUT = 'customer payment 7'
const lost = () => new AuthDomainError('DATABASE_UNAVAILABLE')

// `sendOnce` may add a `beforeunload` listener; the stub takes that call, so the tests need no
// page.
vi.stubGlobal('addEventListener', vi.fn())
afterEach(() => forgetUnanswered(ABOUT))

/** Records each key once, as the service does; the next answers can be lost before or after that. */
function openLedger() {
  const recorded = new Map<string, number>()
  const losses: ('request' | 'answer')[] = []
  const pay = (amount: number) => async (key: string) => {
    // Each call uses up one planned loss; once none is left, answers arrive.
    const loss = losses.shift()
    if (loss === 'request') throw lost()
    if (amount > 1000) throw refusal(failureMessages.amountTooLarge, { isRecorded: false })
    const earlier = recorded.get(key)
    // The same amount under a known key passes as a repeat. Another amount is refused with
    // `isRecorded: true`, which makes `sendOnce` ask again for the earlier answer.
    if (earlier !== undefined && earlier !== amount)
      throw refusal(failureMessages.recordedOtherwise, { isRecorded: true })
    recorded.set(key, amount)
    if (loss === 'answer') throw lost()
    return `paid ${amount}`
  }
  return { pay, losses, amounts: () => [...recorded.values()] }
}

// In the second row 100 is recorded, so 30 under the same key is refused; `sendOnce` then repeats
// the 100 and returns `paid 100` as earlier. In the fourth, the key holds nothing yet and 30 is
// simply recorded.
test.each([
  ['recorded, and sent again as it was', 'answer', 100, 'paid 100', false, [100]],
  ['recorded, and changed since', 'answer', 30, 'paid 100', true, [100]],
  ['never recorded, and sent again as it was', 'request', 100, 'paid 100', false, [100]],
  ['never recorded, and changed since', 'request', 30, 'paid 30', false, [30]],
] as const)('a payment without an answer, %s', async (_, loss, next, answer, isEarlier, amounts) => {
  const { pay, losses, ...ledger } = openLedger()
  losses.push(loss)
  await expect(sendOnce(ABOUT, pay(100))).rejects.toThrow()
  expect(unansweredAbout(ABOUT)).toBeDefined()
  expect(await sendOnce(ABOUT, pay(next))).toEqual({ answer, isEarlier })
  expect(ledger.amounts()).toEqual(amounts)

  // from here on, the same entries are another payment
  expect(unansweredAbout(ABOUT)).toBeUndefined()
  await sendOnce(ABOUT, pay(next))
  expect(ledger.amounts()).toEqual([...amounts, next])
})

test('what was changed and lost again is found under its first entries', async () => {
  const { pay, losses, amounts } = openLedger()
  const last = pay(30)
  // The 100 is recorded without an answer and the 30 never arrives. Both stay under one key, so
  // the third press is refused and the 100, tried first, answers.
  losses.push('answer', 'request')
  await expect(sendOnce(ABOUT, pay(100))).rejects.toThrow()
  await expect(sendOnce(ABOUT, last, '30.00')).rejects.toThrow()
  expect(unansweredEntries(ABOUT)).toEqual({ send: last, fields: '30.00' })
  expect(await sendOnce(ABOUT, last)).toEqual({ answer: 'paid 100', isEarlier: true })
  expect(amounts()).toEqual([100])
})

test('the service settles a payment by refusing it, the page does not', async () => {
  const { pay, losses } = openLedger()
  // Without `isRecorded` the refusal tells nothing about the ledger, so the matter stays open.
  const refusedByPage = () => Promise.reject(refusal(failureMessages.amountTooLarge))
  losses.push('request')
  await expect(sendOnce(ABOUT, pay(100))).rejects.toThrow()
  await expect(sendOnce(ABOUT, refusedByPage)).rejects.toThrow()
  expect(unansweredAbout(ABOUT)).toBeDefined()
  // This refusal carries `isRecorded: false`: the key holds no payment, so the matter is closed.
  await expect(sendOnce(ABOUT, pay(2000))).rejects.toThrow()
  expect(unansweredAbout(ABOUT)).toBeUndefined()
})
