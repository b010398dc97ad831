/*
 * Compares whole suggestions for shop names with accents, symbols, Arabic letters and too many
 * characters.
 */
import { expect, test } from 'vitest'
import { suggestSlug } from './suggest-slug.ts'

// NFKD turns º into o, which is why "Nº 7" ends as "no-7".
test.each([
  ['Café Bar', 'cafe-bar'],
  ['  Crème & Thé, Nº 7! ', 'creme-the-no-7'],
  ['كافيه الوادي', ''],
  ['قهوة 90', '90'],
  ['The Coffee House of Old Jeddah', 'the-coffee-house-of-old-jeddah'],
  ['The Coffee House of Old Riyadh X', 'the-coffee-house-of-old-riyadh'], // cut just behind a dash
])('%s is suggested as "%s"', (name, slug) => expect(suggestSlug(name)).toBe(slug))
