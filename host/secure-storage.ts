/*
 * Turns text into self-contained bytes and back: the iv, then the tag, then the ciphertext, so 5
 * bytes of text become 12 + 16 + 5 = 33. Encryption uses the current master key; decryption falls
 * back to earlier ones, which keeps older secrets readable after a change of key.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { RenewableStorage } from './desktop-host.ts'
import type { MasterKeys } from './master-keys.ts'

const cipher = 'aes-256-gcm'
const ivLength = 12
const tagLength = 16

/** Encrypts under a master key that the system's keyring keeps; the key is read when first needed. */
export function createSecureStorage(keys: MasterKeys): RenewableStorage {
  function neededKey(): Buffer {
    const key = keys.current()
    if (key) return key
    throw new Error('The keyring of this user cannot be reached.')
  }

  return {
    isAvailable: () => keys.current() !== undefined,
    encrypt(text) {
      // GCM loses its protection when an iv repeats under one key, so each text gets a new one.
      const iv = randomBytes(ivLength)
      const encryption = createCipheriv(cipher, neededKey(), iv)
      const secret = Buffer.concat([encryption.update(text, 'utf8'), encryption.final()])
      // The tag exists only after `final()`, so this can't move up.
      return Buffer.concat([iv, encryption.getAuthTag(), secret])
    },
    decrypt(bytes) {
      const key = neededKey()
      try {
        return decryptWith(key, bytes)
      } catch (failure) {
        for (const key of keys.earlier()) {
          // Compared with undefined, because an empty text is a valid result.
          const text = key && attemptWith(key, bytes)
          if (text !== undefined) return text
        }
        throw failure
      }
    },
    keyTrouble: keys.trouble,
    renewKey: keys.renew,
  }
}

function decryptWith(key: Buffer, bytes: Uint8Array): string {
  const decryption = createDecipheriv(cipher, key, bytes.subarray(0, ivLength), { authTagLength: tagLength })
  decryption.setAuthTag(bytes.subarray(ivLength, ivLength + tagLength))
  // `final` throws if the tag doesn't match, so text decrypted with a wrong key is never returned.
  return decryption.update(bytes.subarray(ivLength + tagLength), undefined, 'utf8') + decryption.final('utf8')
}

function attemptWith(key: Buffer, bytes: Uint8Array): string | undefined {
  try {
    return decryptWith(key, bytes)
  } catch {
    return undefined
  }
}
