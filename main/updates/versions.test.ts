/*
 * Pins down two ways of comparing versions: one walks every dotted part, the other looks at three
 * numbers alone.
 */
import { expect, test } from 'vitest'
import { compareVersions, isNewerVersion } from './versions.ts'

// "1.2.3-beta.4" wins by its fourth part, 4 against 0; "v2" parses to no number, so "v2.0.0" ties.
test.each([
  ['1.2', '1.2.0', 0],
  ['1.2.10', '1.2.9', 1],
  ['1.2.9', '1.10', -1],
  ['1.2.3-beta', '1.2.3', 0],
  ['1.2.3-beta.4', '1.2.3', 1],
  ['v2.0.0', '1.0.0', 0],
])('the manifest check compares %s with %s as %i', (left, right, expected) => {
  expect(compareVersions(left, right)).toBe(expected)
})

test.each([
  ['v1.4.0', '1.3.9', true],
  ['1.2.1', '1.2', true],
  ['1.4.1-beta', '1.4.0', true],
  ['1.4.0-beta', '1.4.0', false],
  ['1.4.0+7', '1.4.0', false],
  ['1.3.9', '1.4.0', false],
  [null, '1.0.0', false],
])('for the banner, %s is newer than %s: %s', (candidate, current, expected) => {
  expect(isNewerVersion(candidate, current)).toBe(expected)
})
