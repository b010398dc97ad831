import { isUtf8 } from 'node:buffer'
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { SecureStorage } from '#host/desktop-host.ts'
import { findFallbackKey, getOrCreateFallbackKey } from './fallback-key.ts'

const CIPHER = 'aes-256-gcm'
const IV_BYTES = 12
const TAG_BYTES = 16
const MARK = 'fallback'

/** What protects the secrets of one state file. */
export interface StateProtection {
  /** Absent without a desktop host. */
  readonly secureStorage?: SecureStorage
  /** Holds the key for machines without a secure storage. */
  readonly keyPath: string
}

/** Fails when the master key is there and can't be read, so that no caller replaces what it encrypted. */
export function protectText(text: string, { secureStorage, keyPath }: StateProtection): Uint8Array {
  return secureStorage?.isAvailable()
    ? secureStorage.encrypt(text)
    : Buffer.from(encryptFallback(text, keyPath))
}

/**
 * Returns undefined if no key decrypts the bytes. Throws if their key is unavailable for now: the data may be
 * intact, so the caller must not overwrite it.
 */
export function unprotectText(
  bytes: Uint8Array,
  { secureStorage, keyPath }: StateProtection,
  furtherKeys: readonly Uint8Array[] = [],
): string | undefined {
  const text = Buffer.from(bytes).toString()
  if (text.startsWith(`${MARK}:`)) return decryptFallback(text, keyPath, furtherKeys)
  if (!isUnderMasterKey(bytes)) return undefined // emptied, cut off or filled with zeros
  if (!secureStorage?.isAvailable())
    throw new Error('The secure storage that encrypted this file is unavailable.')
  try {
    return secureStorage.decrypt(bytes)
  } catch {
    return undefined // damaged, written by another user, or under a master key that had to be replaced
  }
}

/** What a key file beside it encrypted, and what is plain, is text. */
export const isUnderMasterKey = (bytes: Uint8Array): boolean => !isUtf8(bytes)

/** Throws if the key can't be saved: the text could never be decrypted. */
export function encryptFallback(text: string, keyPath: string): string {
  const iv = randomBytes(IV_BYTES)
  const cipher = createCipheriv(CIPHER, getOrCreateFallbackKey(keyPath), iv)
  const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return [MARK, ...[iv, cipher.getAuthTag(), encrypted].map(part => part.toString('hex'))].join(':')
}

/**
 * Returns undefined if no key decrypts the text; the key file's is tried first. Throws if that file can't be read,
 * because the text may be intact.
 */
export function decryptFallback(
  text: string,
  keyPath: string,
  furtherKeys: readonly Uint8Array[] = [],
): string | undefined {
  const [mark, iv, tag, encrypted, ...rest] = text.split(':')
  if (mark !== MARK || iv === undefined || tag === undefined || encrypted === undefined || rest.length > 0)
    return undefined
  const own = findFallbackKey(keyPath)
  for (const key of own ? [own, ...furtherKeys] : furtherKeys) {
    try {
      const decipher = createDecipheriv(CIPHER, key, Buffer.from(iv, 'hex'), { authTagLength: TAG_BYTES })
      decipher.setAuthTag(Buffer.from(tag, 'hex'))
      return decipher.update(encrypted, 'hex', 'utf8') + decipher.final('utf8')
    } catch {
      // not this key
    }
  }
  return undefined
}
