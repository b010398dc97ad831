/*
 * Checks that a cash movement needs an amount other than zero.
 */
import { expect, test } from 'vitest'
import { recordCashTransactionInputSchema } from './cash.ts'
import { firstBreach } from './first-breach.ts'

// Negative zero equals zero and is refused too. In the last case both fields are wrong, and the
// one declared first is reported.
test.each([
  [{ amount: 0 }, 'amount: Amount must not be zero'],
  [{ amount: -0 }, 'amount: Amount must not be zero'],
  [{ amount: 0.001 }, undefined],
  [{ amount: -50 }, undefined],
  [{ amount: 0, vatRecoveryBps: 12.5 }, 'vatRecoveryBps: A number must be whole, without a fraction.'],
])('a cash movement with %j', (change, breach) => {
  const movement = { sessionId: 'c1', kind: 'withdrawal', ...change }
  expect(firstBreach(recordCashTransactionInputSchema, movement)).toBe(breach)
})
