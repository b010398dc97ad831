import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { SecureStorage } from './desktop-host.ts'
import { rememberKey } from './remember-key.ts'

const cipher = 'aes-256-gcm'
const ivLength = 12
const tagLength = 16

/** Encrypts under a master key that the system's keyring keeps; the key is read when first needed. */
export function createSecureStorage(
  readMasterKey: () => Buffer | undefined,
  now?: () => number,
): SecureStorage {
  const masterKey = rememberKey(readMasterKey, now)

  function neededKey(): Buffer {
    const key = masterKey()
    if (key) return key
    throw new Error('The keyring of this user cannot be reached.')
  }

  return {
    isAvailable: () => masterKey() !== undefined,
    encrypt(text) {
      const iv = randomBytes(ivLength)
      const encryption = createCipheriv(cipher, neededKey(), iv)
      const secret = Buffer.concat([encryption.update(text, 'utf8'), encryption.final()])
      return Buffer.concat([iv, encryption.getAuthTag(), secret])
    },
    decrypt(bytes) {
      const iv = bytes.subarray(0, ivLength)
      const decryption = createDecipheriv(cipher, neededKey(), iv, { authTagLength: tagLength })
      decryption.setAuthTag(bytes.subarray(ivLength, ivLength + tagLength))
      return (
        decryption.update(bytes.subarray(ivLength + tagLength), undefined, 'utf8') + decryption.final('utf8')
      )
    },
  }
}
