/*
 * Checks the limit of one address together with the limit for all of them.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { AttemptThrottle } from './attempt-throttle.ts'

test('whoever uses many addresses has to wait as well', async () => {
  using clock = testClock()
  const throttle = new AttemptThrottle(25)
  const admitted = (address: string) =>
    Array.from({ length: 12 }, () => throttle.admits(address)).filter(Boolean)
  // Each address asks 12 times: `a` and `b` get 10, `c` the 5 that are left of 25, and `d` none.
  expect(['a', 'b', 'c', 'd'].map(address => admitted(address).length)).toEqual([10, 10, 5, 0])
  await clock.advance(15 * 60_000)
  expect(admitted('d')).toHaveLength(10)
})
