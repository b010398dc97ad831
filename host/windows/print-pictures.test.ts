/*
 * Checks that an odd number of pages gets an empty page between two-sided copies, and that none
 * follows the last copy.
 */
import { expect, test } from 'vitest'
import { inCopies } from './print-pictures.ts'

test.each([
  ['one side', ['a'], false, ['a', 'a', 'a']],
  ['both sides', ['a'], true, ['a', 'empty page', 'a', 'empty page', 'a']],
  ['both sides, two pages', ['a', 'b'], true, ['a', 'b', 'a', 'b', 'a', 'b']],
])('each of three copies has sheets of its own: %s', (_, pages, isOnBothSides, printed) => {
  expect(inCopies(pages, 3, isOnBothSides)).toEqual(printed)
})
