import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { refusal } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'

const PASSWORD_HASH_VERSION = 'scrypt-v1'
const SALT_BYTES = 16
const KEY_BYTES = 64
const SCRYPT_OPTIONS = { N: 16_384, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }

const deriveKey = promisify<string, Buffer, number, typeof SCRYPT_OPTIONS, Buffer>(scrypt)

function assertPassword(password: string): void {
  if (password.length < 8 || password.length > 128)
    throw refusal(accessMessages.passwordLength, { field: 'password' })
}

/** Takes about 50 ms, off the main thread: hash first, then open the transaction. */
export async function hashPassword(password: string): Promise<string> {
  assertPassword(password)
  const salt = randomBytes(SALT_BYTES)
  const key = await deriveKey(password, salt, KEY_BYTES, SCRYPT_OPTIONS)
  return [PASSWORD_HASH_VERSION, salt.toString('base64url'), key.toString('base64url')].join('$')
}

/** A missing or malformed hash matches no password, and takes as long to check as a real one. */
export async function verifyPassword(password: string, encodedHash = ''): Promise<boolean> {
  const [version, salt = '', key = ''] = encodedHash.split('$')
  const expected = Buffer.from(key, 'base64url')
  const derived = await deriveKey(password, Buffer.from(salt, 'base64url'), KEY_BYTES, SCRYPT_OPTIONS)
  if (!password || version !== PASSWORD_HASH_VERSION || !salt || expected.length !== KEY_BYTES) return false
  return timingSafeEqual(derived, expected)
}
