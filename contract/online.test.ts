/*
 * Checks how the input for a new site is normalised.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { provisionSiteInputSchema } from './online.ts'

test('a site address is trimmed and lower-cased before it is measured', () => {
  const site = provisionSiteInputSchema.parse({ slug: '  My-Cafe ', name: ' Café ' })
  expect(site).toEqual({ slug: 'my-cafe', name: 'Café' })
  // Parsing the result again must change nothing.
  expect(provisionSiteInputSchema.parse(site)).toEqual(site)
  // Four characters as typed, but two once trimmed, below the minimum of 3.
  expect(firstBreach(provisionSiteInputSchema, { slug: ' ab ', name: 'Café' })).toMatch(/^slug: /)
})
