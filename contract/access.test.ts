/*
 * Checks how the login and bootstrap schemas trim, refuse and compare user names and passwords.
 */
import { expect, test } from 'vitest'
import { bootstrapInputSchema, loginInputSchema } from './access.ts'
import { firstBreach } from './first-breach.ts'

/**
 * Eight spaces are just long enough, and pass only because a password is not trimmed.
 */
const password = '        '
const badPattern = 'username: Use letters, numbers, dots, underscores, or hyphens.'

test.each([
  ['\u2003sara.k-1_\n', 'sara.k-1_'],
  ['سارة٢٣', 'سارة٢٣'],
])('user name %j passes trimmed', (username, trimmed) => {
  expect(loginInputSchema.parse({ username, password })).toEqual({ username: trimmed, password })
})

// The last name carries a vowel mark, which is neither a letter nor a number to the pattern.
test.each(['sara k', 'sara@shop', 'سَارة'])('user name %j is refused with the reason', username => {
  expect(firstBreach(loginInputSchema, { username, password })).toBe(badPattern)
})

// One character is left after trimming, and both checks still report, in the order in which the
// schema chains them.
test('a short user name is refused for its length first, and for its characters after it', () => {
  const { error } = loginInputSchema.safeParse({ username: ' @ ', password })
  expect(error?.issues.map(issue => issue.code)).toEqual(['too_small', 'invalid_format'])
})

test('the password and its confirmation must match exactly, spaces included', () => {
  const input = { username: 'sara', displayName: 'Sara', password, confirmPassword: password }
  expect(firstBreach(bootstrapInputSchema, input)).toBeUndefined()
  expect(firstBreach(bootstrapInputSchema, { ...input, confirmPassword: `${password} ` })).toBe(
    'confirmPassword: Passwords do not match.',
  )
})
