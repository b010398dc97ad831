/*
 * Checks the stored format of a password hash, what it matches and which lengths are refused.
 */
import { expect, test } from 'vitest'
import { hashPassword, verifyPassword } from './password.ts'

test('a hash matches only its own password, spaces included', async () => {
  const hash = await hashPassword(' a password ')
  // Unpadded base64url turns the 16 bytes of salt into 22 characters and the 64 bytes of key into
  // 86.
  expect(hash).toMatch(/^scrypt-v1\$[\w-]{22}\$[\w-]{86}$/)
  expect(await hashPassword(' a password ')).not.toBe(hash)
  expect(await verifyPassword(' a password ', hash)).toBe(true)
  expect(await verifyPassword('a password', hash)).toBe(false)
  // In turn: another version, a key one byte short, a hash cut off after the salt, and none at
  // all.
  for (const foreign of [hash.replace('v1', 'v2'), hash.slice(0, -2), hash.slice(0, 32), ''])
    expect(await verifyPassword(' a password ', foreign)).toBe(false)
})

test.each([7, 129])('a password of %i characters is refused', async length => {
  const refusal = { message: 'Password must be between 8 and 128 characters.', field: 'password' }
  await expect(hashPassword('x'.repeat(length))).rejects.toMatchObject(refusal)
})
