/*
 * Checks that a missing or blank name is replaced by the one in the other language, and that outer
 * spaces are dropped.
 */
import { expect, test } from 'vitest'
import { resolveProductDisplayName } from './product-display-name.ts'

test.each([
  ['Tea', 'شاي', 'Tea', 'شاي'],
  [' Tea ', null, 'Tea', 'Tea'],
  [' ', 'شاي', 'شاي', 'شاي'],
])('"%s" and "%s" show as %s in English and %s in Arabic', (name, nameAr, english, arabic) => {
  expect(resolveProductDisplayName({ name, nameAr }, 'ltr')).toBe(english)
  expect(resolveProductDisplayName({ name, nameAr }, 'rtl')).toBe(arabic)
})
