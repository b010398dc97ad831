/*
 * Takes a key through both directions of the protection, on Windows only, and checks how damaged
 * input fails.
 */
import { describe, expect, test } from 'vitest'
import { protectForUser, unprotectForUser } from './protect-key.ts'

describe.runIf(process.platform === 'win32')("Windows' own protection", () => {
  test('what it protects comes back, and is not stored in the clear', () => {
    const key = Buffer.from('0123456789abcdef0123456789abcdef')
    const secret = protectForUser(key)
    expect(secret.includes(key)).toBe(false)
    expect(unprotectForUser(secret)).toEqual(key)
  })

  // The message's words depend on the language of Windows, so only its form, the call's name and
  // the code are compared.
  test('damaged bytes are refused in its own words', () => {
    expect(() => unprotectForUser(Buffer.from('no secret'))).toThrow(/\w+.*\(CryptUnprotectData, \d+\)/)
  })
})
