/*
 * Checks the path between two kitchen statuses: it leaves out the start, includes the target and
 * is empty for a way back.
 */
import { expect, test } from 'vitest'
import { pathBetween } from './order-status.ts'

// Cancelling is a single step from wherever it is allowed, which a completed order no longer is.
test.each([
  ['pending', 'completed', ['preparing', 'ready', 'completed']],
  ['preparing', 'ready', ['ready']],
  ['ready', 'ready', []],
  ['ready', 'preparing', []],
  ['ready', 'cancelled', ['cancelled']],
  ['completed', 'cancelled', []],
  ['cancelled', 'completed', []],
] as const)('from %s to %s the kitchen goes %o', (from, to, path) =>
  expect(pathBetween(from, to)).toEqual(path),
)
