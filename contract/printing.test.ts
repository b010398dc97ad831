/*
 * Pins down which emails a company profile accepts and what parsing leaves out. Spaces are not
 * trimmed from an email, so ' ' matches neither an address nor the empty text.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { updateCompanyProfileInputSchema } from './printing.ts'

test.each([
  [{ email: '' }, undefined],
  [{ email: null }, undefined],
  [{ email: 'shop@example.com' }, undefined],
  [{ email: ' shop@example.com' }, 'email: Invalid email address'],
  [{ email: ' ' }, 'email: Invalid email address'],
])('a company profile with %j', (change, breach) => {
  expect(firstBreach(updateCompanyProfileInputSchema, { name: 'Tea House', ...change })).toBe(breach)
})

test('an absent logo stays absent, which keeps the stored one', () => {
  // Zod drops keys that the schema doesn't know, here `logo`, and the name comes back trimmed.
  expect(updateCompanyProfileInputSchema.parse({ name: ' Tea House ', logo: 'x' })).toEqual({
    name: 'Tea House',
  })
})
